# The translations in resources/languages become constant tables of the target TidewellUI.Language. A fault in one
# of the files stops the build with its line.

add_executable(compile-languages cmake/LanguageCompiler.cpp
  modules/TidewellUI/Language/TidewellCopyTranslationTemplate.cpp)
target_include_directories(compile-languages PRIVATE ${CMAKE_BINARY_DIR}/include/TidewellUI.Language)
target_link_libraries(compile-languages PRIVATE foundation)

set(languages ${CMAKE_SOURCE_DIR}/resources/languages)
set(tables ${CMAKE_BINARY_DIR}/TranslationTables.cpp)
file(GLOB translations CONFIGURE_DEPENDS ${languages}/*.po ${languages}/unshown/*.po)
add_custom_command(
  OUTPUT ${tables}
  COMMAND compile-languages ${languages} ${tables}
  DEPENDS compile-languages ${translations}
  COMMENT "Compiling the translations")
target_sources(TidewellUI.Language PRIVATE ${tables})

if(TARGET TidewellUI.Language_tests)
  add_dependencies(TidewellUI.Language_tests compile-languages)
  target_compile_definitions(TidewellUI.Language_tests PRIVATE LANGUAGE_COMPILER="$<TARGET_FILE:compile-languages>")
endif()
