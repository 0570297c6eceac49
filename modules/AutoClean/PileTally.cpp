#include "AutoClean/PileTally.h"

#include <algorithm>
#include <set>

#include "CleanerCore/Safety/CleanupValidation.h"
#include "foundation/FolderWalk.h"
#include "foundation/Numbers.h"

PileTally PileTally::measure(const Path& folder) {
  PileTally tally = {.names = BuiltNames(folder)};
  std::set<std::pair<std::uint64_t, std::uint64_t>> linkedFiles;
  const auto miss = [&](const FileError&) {
    tally.isComplete = false;
    return AfterError::goOn;
  };
  auto walk = FolderWalk::of(folder, {.threads = FolderWalk::mostThreads, .onError = miss});
  if (!walk) return {.isComplete = false};
  for (const FolderWalk::Entry& entry : *walk) {
    if (tally.readItemCount == maximumItemCount) {
      tally.isComplete = false;
      break;
    }
    ++tally.readItemCount;
    const FileStatus& status = entry.status();
    tally.names.look(entry);
    tally.latestArrival = std::max(tally.latestArrival, std::optional(status.changed));
    if (entry.isOnOtherVolume() || (status.isFolder() && isLocked(entry))) tally.isComplete = false;
    if (!status.isFile()) continue;
    tally.newestModification = std::max(tally.newestModification, std::optional(status.modified));
    // Programs for backups read this one in every folder, to find out whether to leave it out.
    if (entry.name() != "CACHEDIR.TAG")
      tally.latestReading = std::max(tally.latestReading, std::optional(status.accessed));
    if (status.linkCount > 1 && !linkedFiles.emplace(status.device, status.inode).second) continue;
    if (!exactSum(tally.bytes, status.allocatedSize)) tally.isComplete = false;
    tally.bytes = saturatingSum(tally.bytes, status.allocatedSize);
  }
  return tally;
}
