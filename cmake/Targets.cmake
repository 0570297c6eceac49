add_custom_target(threaded_tests)
add_custom_target(bundle COMMENT "The bundle is complete") # All that people get.

# Every folder of the project is one target. Its headers are reached through a folder of
# their own that holds nothing else, so that `#include "text/Collation.h"` compiles only in
# targets that link `text`.

# pebblo_library(NAME FOLDER <folder> [USES <targets>] [PRIVATE <libraries>] [THREADS])
# Its headers are included as "NAME/…", with a slash for each dot of the name.
# USES are passed on to whoever links NAME; PRIVATE ones stay inside its sources. With THREADS its
# tests run once more under the thread sanitizer.
function(pebblo_library name)
  cmake_parse_arguments(ARG "THREADS" "FOLDER" "USES;PRIVATE" ${ARGN})
  string(REPLACE "." "/" path ${name})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${ARG_FOLDER}/*.cpp)
  set(headers ${CMAKE_BINARY_DIR}/include/${name})
  cmake_path(GET path PARENT_PATH parent)
  file(MAKE_DIRECTORY ${headers}/${parent})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/${ARG_FOLDER} ${headers}/${path} SYMBOLIC)
  if(sources)
    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${headers})
    target_link_libraries(${name} PUBLIC ${ARG_USES} PRIVATE ${ARG_PRIVATE})
  else()
    add_library(${name} INTERFACE) # Headers alone, or a room that is still empty.
    target_include_directories(${name} INTERFACE ${headers})
    target_link_libraries(${name} INTERFACE ${ARG_USES})
  endif()
  pebblo_tests(${name})
  if(ARG_THREADS AND TARGET ${name}_tests)
    set_tests_properties(${name} PROPERTIES LABELS threads)
    add_dependencies(threaded_tests ${name}_tests)
  endif()
endfunction()

# pebblo_room(MODULE ROOM [USES <targets>] [PRIVATE <libraries>] [THREADS])
# A folder of a module, as the target MODULE.ROOM. ".Other" is another room of the same module. Whatever
# links MODULE gets all of its rooms.
function(pebblo_room module room)
  string(REGEX REPLACE "(^|;)[.]" "\\1${module}." arguments "${ARGN}")
  pebblo_library(${module}.${room} FOLDER modules/${module}/${room} ${arguments})
  if(NOT TARGET ${module})
    add_library(${module} INTERFACE)
  endif()
  target_link_libraries(${module} INTERFACE ${module}.${room})
  pebblo_samples(${module} ${room})
endfunction()

# Named states of a room's screens, in samples/ROOM, for its tests and the gallery. They may use those of the
# rooms Page and Session. `roomSamples()` in samples/ROOM/ROOMSamples.h lists them.
function(pebblo_samples module room)
  file(GLOB headers CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/samples/${room}/*.h)
  if(NOT headers OR NOT module STREQUAL TidewellUI)
    return()
  endif()
  set(below)
  foreach(other Session Page)
    if(TARGET samples.${other})
      list(APPEND below samples.${other})
    endif()
  endforeach()
  pebblo_library(samples.${room} FOLDER samples/${room} USES ${module}.${room} ${below})
  if(TARGET ${module}.${room}_tests)
    target_link_libraries(${module}.${room}_tests PRIVATE samples.${room})
  endif()
  if(EXISTS ${CMAKE_SOURCE_DIR}/samples/${room}/${room}Samples.h)
    set_property(GLOBAL APPEND PROPERTY PEBBLO_SAMPLES ${room})
  endif()
endfunction()

# Gives a target the function `samplesOfAllRooms`.
function(pebblo_use_samples target)
  get_property(rooms GLOBAL PROPERTY PEBBLO_SAMPLES)
  foreach(room ${rooms})
    string(SUBSTRING ${room} 0 1 first)
    string(TOLOWER ${first} first)
    string(SUBSTRING ${room} 1 -1 rest)
    string(APPEND includes "#include \"samples/${room}/${room}Samples.h\"\n")
    string(APPEND appended "  for (Sample& sample : ${first}${rest}Samples()) all.push_back(std::move(sample));\n")
    target_link_libraries(${target} PRIVATE samples.${room})
  endforeach()
  set(source ${CMAKE_BINARY_DIR}/SamplesOfAllRooms.cpp)
  file(CONFIGURE OUTPUT ${source} CONTENT "${includes}
std::vector<Sample> samplesOfAllRooms() {
  std::vector<Sample> all;
${appended}  return all;
}
")
  target_sources(${target} PRIVATE ${source})
endfunction()

# pebblo_program(NAME FOLDER <folder> [BUNDLE <place in Contents>] USES <targets>)
# Without BUNDLE it is a tool for developers, which people don't get.
function(pebblo_program name)
  cmake_parse_arguments(ARG "" "FOLDER;BUNDLE" "USES" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${ARG_FOLDER}/*.cpp)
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

# The tests of a target lie in tests/<target>, with a slash for each dot, and make one program.
function(pebblo_tests name)
  string(REPLACE "." "/" path ${name})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${path}/*.cpp)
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

# pebblo_headers_together(USES <targets>)
# Compiles all public headers in one source file, so that two that nobody can include together show at once.
function(pebblo_headers_together)
  cmake_parse_arguments(ARG "" "" "USES" ${ARGN})
  file(GLOB_RECURSE headers CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} modules/*.h platform/*.h)
  list(FILTER headers EXCLUDE REGEX "/(toolkit|tree)/") # The insides of the view layer and the desktop's.
  list(TRANSFORM headers REPLACE "^[^/]+/(.+)$" "#include \"\\1\"\n")
  list(JOIN headers "" content)
  file(CONFIGURE OUTPUT headers_together.cpp CONTENT "${content}")
  add_library(headers_together OBJECT ${CMAKE_CURRENT_BINARY_DIR}/headers_together.cpp)
  target_link_libraries(headers_together PRIVATE ${ARG_USES})
endfunction()
