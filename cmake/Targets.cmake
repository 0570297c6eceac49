add_custom_target(threaded_tests)
add_custom_target(bundle COMMENT "The bundle is complete") # All that people get.

# Every folder of the project is one target. Its headers are reached through a folder of
# their own that holds nothing else, so that `#include "text/Collation.h"` compiles only in
# targets that link `text`.

# pebblo_library(NAME FOLDER <folder> [HEADERS <prefix>] [USES <targets>] [PRIVATE <libraries>] [THREADS])
# Its headers are included as "NAME/…", or as HEADERS says: a target that lies in the folder of a later
# one keeps the names that it has there.
# USES are passed on to whoever links NAME; PRIVATE ones stay inside its sources. With THREADS its
# tests run once more under the thread sanitizer.
function(pebblo_library name)
  cmake_parse_arguments(ARG "THREADS" "FOLDER;HEADERS" "USES;PRIVATE" ${ARGN})
  pebblo_sources(sources ${ARG_FOLDER})
  if(NOT sources)
    set_property(GLOBAL APPEND PROPERTY PEBBLO_EMPTY ${name}) # There is nothing to link yet.
    return()
  endif()
  get_property(empty GLOBAL PROPERTY PEBBLO_EMPTY)
  list(REMOVE_ITEM ARG_USES ${empty})
  add_library(${name} STATIC ${sources})
  set_property(GLOBAL APPEND PROPERTY PEBBLO_FOLDERS ${ARG_FOLDER})
  if(NOT ARG_HEADERS)
    set(ARG_HEADERS ${name})
  endif()
  set(headers ${CMAKE_BINARY_DIR}/include/${name})
  cmake_path(GET ARG_HEADERS PARENT_PATH parent)
  file(MAKE_DIRECTORY ${headers}/${parent})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/${ARG_FOLDER} ${headers}/${ARG_HEADERS} SYMBOLIC)
  target_include_directories(${name} PUBLIC ${headers})
  target_link_libraries(${name} PUBLIC ${ARG_USES} PRIVATE ${ARG_PRIVATE})
  pebblo_tests(${name})
  if(ARG_THREADS AND TARGET ${name}_tests)
    set_tests_properties(${name} PROPERTIES LABELS threads)
    add_dependencies(threaded_tests ${name}_tests)
  endif()
endfunction()

# pebblo_program(NAME FOLDER <folder> [BUNDLE <place in Contents>] USES <targets>)
# Without BUNDLE it is a tool for developers, which people don't get.
function(pebblo_program name)
  cmake_parse_arguments(ARG "" "FOLDER;BUNDLE" "USES" ${ARGN})
  pebblo_sources(sources ${ARG_FOLDER})
  if(NOT sources)
    return()
  endif()
  add_executable(${name} ${sources})
  target_link_libraries(${name} PRIVATE ${ARG_USES})
  if(ARG_BUNDLE)
    set_target_properties(${name} PROPERTIES
      RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/Pebblo.app/Contents/${ARG_BUNDLE})
    add_dependencies(bundle ${name})
  endif()
  pebblo_tests(${name})
  if(TARGET ${name}_tests)
    add_dependencies(${name}_tests ${name})
    target_compile_definitions(${name}_tests PRIVATE PROGRAM_UNDER_TEST="$<TARGET_FILE:${name}>")
  endif()
endfunction()

# The tests of a target lie in tests/<target> and make one program.
function(pebblo_tests name)
  pebblo_sources(sources tests/${name})
  if(NOT sources)
    return()
  endif()
  add_executable(${name}_tests ${sources})
  get_target_property(kind ${name} TYPE)
  if(kind STREQUAL "EXECUTABLE")
    get_target_property(used ${name} LINK_LIBRARIES)
    target_link_libraries(${name}_tests PRIVATE ${used})
  else()
    target_link_libraries(${name}_tests PRIVATE ${name})
  endif()
  target_link_libraries(${name}_tests PRIVATE testsupport GTest::gmock)
  add_test(NAME ${name} COMMAND ${name}_tests)
endfunction()

# All sources below a folder, but for those of a target that lies inside it.
function(pebblo_sources result folder)
  file(GLOB_RECURSE found CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
  get_property(others GLOBAL PROPERTY PEBBLO_FOLDERS)
  foreach(other ${others})
    list(FILTER found EXCLUDE REGEX "^${CMAKE_SOURCE_DIR}/${other}/")
  endforeach()
  set(${result} ${found} PARENT_SCOPE)
endfunction()
