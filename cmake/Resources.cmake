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

# What the bundle says about itself, and with it about the program's edition.
configure_file(${CMAKE_SOURCE_DIR}/apps/Pebblo/Info.plist ${CMAKE_BINARY_DIR}/Pebblo.app/Contents/Info.plist @ONLY)
