/*
 * Finds the display name of a Flatpak or snap app by trying the desktop entry files that such
 * installs export, the user's own Flatpaks first, and returns the first name that isn't empty.
 */
#include "foundation/InstalledApplication.h"

#include "foundation/Files.h"

namespace {

/// The value of the first "Name=": translations are called "Name[de]=", and other groups come later.
std::optional<std::string> nameInEntry(const Path& entry) {
  const auto text = files::read(files::resolvingLinks(entry), 1024 * 1024);
  if (!text) return std::nullopt;
  // The line break in front keeps "GenericName=" from matching.
  constexpr std::string_view key = "\nName=";
  const size_t at = text->find(key);
  if (at == std::string::npos) return std::nullopt;
  const size_t start = at + key.size();
  // When the name ends the file, the search gives `npos`, and the huge count makes `substr` take
  // the rest.
  return text->substr(start, text->find_first_of("\r\n", start) - start);
}

}  // namespace

std::optional<std::string> installedApplicationName(std::string_view identifier, const HostFolders& home) {
  const std::string name(identifier);
  // Snap entries carry the name twice, as in "firefox_firefox.desktop".
  const Path entries[] = {home.desktopData() / "flatpak/exports/share/applications" / (name + ".desktop"),
                          Path("/var/lib/flatpak/exports/share/applications") / (name + ".desktop"),
                          Path("/var/lib/snapd/desktop/applications") / (name + "_" + name + ".desktop")};
  for (const Path& entry : entries)
    if (auto found = nameInEntry(entry); found && !found->empty()) return found;
  return std::nullopt;
}
