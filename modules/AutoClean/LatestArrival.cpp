#include "AutoClean/LatestArrival.h"

#include <algorithm>

#include "foundation/ChangeDate.h"
#include "foundation/FolderWalk.h"

std::expected<Date, FileError> latestArrivalIn(const Path& folder) {
  auto walk = FolderWalk::of(folder, {.isShallow = true});
  if (!walk) return std::unexpected(walk.error());
  Date latest = Date::fromUnixSeconds(0);
  for (const FolderWalk::Entry& entry : *walk) {
    const auto changed = lastChange(entry.path());
    if (!changed) return std::unexpected(changed.error());
    latest = std::max(latest, *changed);
  }
  return latest;
}
