#include "CleanerCore/Safety/SyncedFolders.h"

#include <algorithm>

#include "CleanerCore/Safety/NamePattern.h"
#include "foundation/HostFolders.h"

namespace {

/// Syncthing, Dropbox, Resilio Sync, Nextcloud and ownCloud.
constexpr NamePatterns marks = {".stfolder", ".dropbox", ".sync", ".sync_*.db"};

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
