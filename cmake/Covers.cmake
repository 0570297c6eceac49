# The scenes in resources/covers become the moving pictures of the program's bundle, a light and a dark one of
# each. A fault in one of the files stops the build with its line.

add_executable(compile-covers cmake/CoverCompiler.cpp)
target_link_libraries(compile-covers PRIVATE TidewellUI.Animals)

file(GLOB scenes CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/resources/covers/*.txt)
foreach(scene ${scenes})
  cmake_path(GET scene STEM name)
  set(pictures ${bundled}/onboarding-${name}.light.json ${bundled}/onboarding-${name}.dark.json)
  add_custom_command(
    OUTPUT ${pictures}
    COMMAND compile-covers ${scene} ${pictures}
    DEPENDS compile-covers ${scene}
    COMMENT "Drawing the cover ${name}")
  list(APPEND covers ${pictures})
endforeach()
add_custom_target(covers ALL DEPENDS ${covers})
add_dependencies(bundle covers)
if(TARGET TidewellUI.Covers_tests)
  add_dependencies(TidewellUI.Covers_tests covers)
endif()
