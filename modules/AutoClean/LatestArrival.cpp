#include "AutoClean/LatestArrival.h"

#include <algorithm>

#include "foundation/FolderWalk.h"

std::expected<Date, FileError> latestArrivalIn(const Path& folder) {
  std::optional<FileError> unread;
  const auto stop = [&](const FileError& error) {
    unread = error;
    return AfterError::stop;
  };
  auto walk = FolderWalk::of(folder, {.isShallow = true, .onError = stop});
  if (!walk) return std::unexpected(walk.error());
  Date latest = Date::fromUnixSeconds(0);
  for (const FolderWalk::Entry& entry : *walk) latest = std::max(latest, entry.status().changed);
  if (unread) return std::unexpected(*unread);
  return latest;
}
