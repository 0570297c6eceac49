#include "AutoClean/OwnCommands.h"

#include <algorithm>
#include <cctype>
#include <string>

#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/FolderWalk.h"
#include "foundation/HostFolders.h"

namespace {

/// The text without what quotes names with spaces: "~/My\ App" and "~/'My App'" are "~/My App".
std::string withoutQuotes(std::string text) {
  std::erase_if(text, [](char byte) { return byte == '\\' || byte == '"' || byte == '\''; });
  return text;
}

/// Whether the text names a folder in the home: by its path, or as "~/web", "$HOME/web", "%h/web" or
/// "/home/$USER/web".
bool isNamedIn(std::string_view text, const Path& folder, const Path& home) {
  constexpr std::string_view breaks("/ \t\n\0", 5);
  const auto isPartOfName = [](unsigned char byte) {
    return std::isalnum(byte) || byte >= 0x80 || byte == '-' || byte == '_' || byte == '.';
  };
  if (!home.strictlyHolds(folder)) return false;
  const std::string name = withoutQuotes(folder.bytes().substr(home.bytes().size()));
  for (size_t at = text.find(name); at != text.npos; at = text.find(name, at + 1)) {
    const std::string_view before = text.substr(0, at), after = text.substr(at + name.size());
    const std::string_view parent = before.substr(before.find_last_of(breaks) + 1);
    const bool isInHome = before.ends_with(home.bytes()) || before.ends_with(HostFolders::namedHome().bytes())
                          || parent.find_first_of("~$%") != parent.npos;
    if (isInHome && (after.empty() || !isPartOfName(after.front()))) return true;
  }
  return false;
}

}  // namespace

std::set<Path> namedByOwnCommands(const std::set<Path>& projects, const SystemFolders& system) {
  // Scripts name the program that they start. A program that was copied from where it was built names the
  // folder of its libraries, near its beginning.
  constexpr std::int64_t mostBytes = 1 << 20;
  std::set<Path> named;
  if (projects.empty()) return named;
  const Path home = HostFolders().home();
  std::vector<Path> folders = system.addedCommands();
  for (const char* name : {".local/bin", "bin", ".cargo/bin", ".config/systemd/user", ".config/autostart",
                           ".local/share/applications"})
    folders.push_back(home / name);
  // What people change of a service lies in a folder beside it: "backup.service.d".
  const auto holdsChanges = [](const Path& folder, int) { return folder.name().ends_with(".service.d"); };
  for (const Path& folder : folders) {
    auto walk = FolderWalk::of(files::resolvingLinks(folder), {.enters = holdsChanges});
    if (!walk) continue;
    for (const FolderWalk::Entry& entry : *walk) {
      const Path place = files::resolvingLinks(entry.path());
      std::string text = place.bytes() + '\n';
      if (const auto status = FileStatus::of(place); status && status->isFile())
        text += files::readPart(place, *status, 0, std::min(status->size, mostBytes)).value_or("");
      text = withoutQuotes(std::move(text));
      std::ranges::copy_if(projects, std::inserter(named, named.end()),
                           [&](const Path& project) { return isNamedIn(text, project, home); });
    }
  }
  return named;
}
