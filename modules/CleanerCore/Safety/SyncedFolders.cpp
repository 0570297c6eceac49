#include "CleanerCore/Safety/SyncedFolders.h"

#include <algorithm>

#include "CleanerCore/Safety/NamePattern.h"
#include "foundation/HostFolders.h"

namespace {

/// Syncthing; Dropbox, also with Maestral; Resilio Sync and Yandex.Disk; Nextcloud and ownCloud;
/// FreeFileSync; Synology Drive; MEGA.
constexpr NamePatterns marks = {".stfolder",   ".dropbox",    ".maestral.cache", ".sync",
                                ".sync_*.db",  "._sync_*.db", ".sync.ffs_db",    ".SynologyWorkingDirectory",
                                ".megaignore", ".debris"};

}  // namespace

bool SyncedFolders::areMarkedBy(const FolderNames& names) {
  return std::ranges::any_of(names, [](std::string_view name) { return marks.match(name); });
}

std::optional<Path> SyncedFolders::around(const Path& folder) {
  const Path home = HostFolders().home();
  for (Path step = folder.parent(); !step.holds(home); step = step.parent()) {
    const auto names = FolderNames::in(step);
    if (names && areMarkedBy(*names)) return step;
  }
  return std::nullopt;
}
