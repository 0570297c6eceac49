# The Debian package that `script/package` makes: the bundle whole, since the program and its tools find each
# other by their places in it, and what a desktop needs to know of it.

set(share ${CMAKE_BINARY_DIR}/share)
pebblo_program(desktop-entry FOLDER apps/desktop-entry USES TidewellApplication)
add_custom_command(
  OUTPUT ${share}/applications/com.veltmark.Tidewell.desktop
  COMMAND desktop-entry ${share}
  DEPENDS desktop-entry
  COMMENT "Drawing the icons and writing the desktop's entries")
set(manual ${share}/man/man1/pebblo.1.gz)
set(changelog ${share}/doc/pebblo/changelog.gz)
add_custom_command(
  OUTPUT ${manual} ${changelog}
  COMMAND ${CMAKE_COMMAND} -E make_directory ${share}/man/man1 ${share}/doc/pebblo
  COMMAND gzip -9nc ${CMAKE_SOURCE_DIR}/apps/Pebblo/pebblo.1 > ${manual}
  COMMAND gzip -9nc ${CMAKE_SOURCE_DIR}/apps/Pebblo/changelog > ${changelog}
  DEPENDS apps/Pebblo/pebblo.1 apps/Pebblo/changelog)
add_custom_target(package-content
  DEPENDS bundle ${share}/applications/com.veltmark.Tidewell.desktop ${manual} ${changelog})

set(contents lib/pebblo/Pebblo.app/Contents)
install(TARGETS Pebblo DESTINATION ${contents}/MacOS)
install(TARGETS tidewell-notice DESTINATION ${contents}/Helpers)
install(DIRECTORY ${CMAKE_BINARY_DIR}/Pebblo.app/Contents/Resources DESTINATION ${contents})
install(FILES ${CMAKE_BINARY_DIR}/Pebblo.app/Contents/Info.plist DESTINATION ${contents})
install(CODE "file(MAKE_DIRECTORY \$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/bin)
  file(CREATE_LINK ../${contents}/MacOS/Pebblo \$ENV{DESTDIR}\${CMAKE_INSTALL_PREFIX}/bin/pebblo SYMBOLIC)")
install(DIRECTORY ${share} DESTINATION .)
install(FILES apps/Pebblo/copyright DESTINATION share/doc/pebblo)
install(FILES apps/tidewell-notice/lintian-overrides DESTINATION share/lintian/overrides RENAME pebblo)

set(CPACK_GENERATOR DEB)
set(CPACK_PACKAGE_NAME pebblo)
set(CPACK_PACKAGE_CONTACT "Seed 70475537 maintainers <maintainers@users.noreply.c-seed-70475537.example>")
set(CPACK_PACKAGING_INSTALL_PREFIX /usr)
set(CPACK_STRIP_FILES ON)
set(CPACK_INSTALL_DEFAULT_DIRECTORY_PERMISSIONS
  OWNER_READ OWNER_WRITE OWNER_EXECUTE GROUP_READ GROUP_EXECUTE WORLD_READ WORLD_EXECUTE)
set(CPACK_DEBIAN_FILE_NAME DEB-DEFAULT)
set(CPACK_DEBIAN_PACKAGE_SECTION utils)
set(CPACK_DEBIAN_PACKAGE_DESCRIPTION "Looks after the space on your disk
Pebblo shows what fills the disk and explains each find. What you approve goes
to the Trash and can be put back. It also tells coding agents when disk or
memory runs low.")
set(CPACK_DEBIAN_PACKAGE_SHLIBDEPS ON)
# What the toolkit loads by itself, and the faces of the interface. Noto CJK would become the font of the whole
# desktop where another one has been: whoever has one that draws Han characters keeps it.
set(CPACK_DEBIAN_PACKAGE_DEPENDS "qt6-translations-l10n, fonts-inter, fonts-jetbrains-mono, fonts-noto-cjk \
| fonts-wqy-microhei | fonts-wqy-zenhei | fonts-japanese-gothic | fonts-nanum | fonts-unfonts-core")
set(CPACK_DEBIAN_PACKAGE_RECOMMENDS "git, gvfs, qt6-wayland")
include(CPack)
