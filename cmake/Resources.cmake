# The files that the interface reads at run time go into the program's bundle. Tools and tests lie outside of
# it and find them beside themselves.

set(resources Tidewell_TidewellUI.bundle)
set(bundled ${CMAKE_BINARY_DIR}/Pebblo.app/Contents/Resources/${resources})
file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/resources/${resources}
  ${CMAKE_SOURCE_DIR}/resources/${resources}/*)
foreach(file ${files})
  configure_file(${CMAKE_SOURCE_DIR}/resources/${resources}/${file} ${bundled}/${file} COPYONLY)
endforeach()
file(MAKE_DIRECTORY ${CMAKE_RUNTIME_OUTPUT_DIRECTORY})
file(CREATE_LINK ../Pebblo.app/Contents/Resources/${resources} ${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/${resources} SYMBOLIC)

# The rounded face, in the weights that the design asks for. The view layer loads it.
set(unpacked ${CMAKE_SOURCE_DIR}/build/fonts)
if(NOT EXISTS ${unpacked})
  message(FATAL_ERROR "${unpacked} is missing. script/setup brings it.")
endif()
foreach(weight R B EB)
  configure_file(${unpacked}/NanumSquareRound${weight}.ttf
    ${CMAKE_BINARY_DIR}/Pebblo.app/Contents/Resources/fonts/NanumSquareRound${weight}.ttf COPYONLY)
endforeach()
file(CREATE_LINK ../Pebblo.app/Contents/Resources/fonts ${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/fonts SYMBOLIC)

# What the bundle says about itself, and with it about the program's edition.
configure_file(${CMAKE_SOURCE_DIR}/apps/Pebblo/Info.plist ${CMAKE_BINARY_DIR}/Pebblo.app/Contents/Info.plist @ONLY)
