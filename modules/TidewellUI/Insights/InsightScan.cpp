#include "TidewellUI/Insights/InsightScan.h"

#include "TidewellUI/Session/ScopedFolderAccess.h"
#include "TidewellUI/Session/SkippedItemSummary.h"
#include "foundation/SharedLarge.h"
#include "foundation/SilentFolders.h"

namespace {

/// What can only be looked at is never offered, however old it gets.
void forgetSizesOfIneligible(std::vector<SkippedItem>& items, const CleanupEligibilityPolicy& policy) {
  std::vector<Path> paths;
  for (const SkippedItem& item : items)
    if (item.sizeBytes > 0) paths.push_back(item.url);
  const std::set<Path> eligible = policy.eligiblePathKeys(paths);
  for (SkippedItem& item : items)
    if (!eligible.contains(item.url)) item.sizeBytes = 0;
}

}  // namespace

InsightScan InsightScan::run(const std::optional<ResolvedHomeAccessBookmark>& homeAccess,
                             const Limits& limits, const SearchWatch::PlaceHandler& onPlace) {
  const WaitingNews news([&](const std::optional<Path>& place) {
    if (onPlace && place) onPlace(*place);
  });
  const ScopedFolderAccess access({}, homeAccess);
  const Path home = homeAccess ? homeAccess->effectiveHomeDirectory : HostFolders().home();
  // The scope remembers the folders, so it has to be older than what is found in them.
  InsightScan scan = {.scope = CleanupScope(MacStorageInsightScanner::cleanupScanLocations(home)),
                      .limits = limits,
                      .homeAccess = homeAccess};
  MacStorageInsightReport report = MacStorageInsightScanner(home, limits).scan(onPlace);
  forgetSizesOfIneligible(report.skippedItems, scan.scope.policy());
  scan.report = makeSharedLarge<MacStorageInsightReport>(std::move(report));
  if (!access.refused().empty()) scan.accessProblem = access.refused().front().reason;
  return scan;
}

std::shared_ptr<const InsightReview> InsightScan::review(const RestorableMoves& moves) const {
  const ScopedFolderAccess access({}, homeAccess);
  std::unordered_set<Path> moved, gone;
  for (const auto& batch : moves.batches)
    for (const CleanedItem& item : batch->items) moved.insert(item.candidate.url);
  const auto look = [&](const std::vector<FileInsight>& files) {
    for (const FileInsight& file : files)
      if ((!file.isUnchanged() || !readings->of(file).holdsSame)
          && (moved.contains(file.url) || doesAnswer(file.url)))
        gone.insert(file.url);
  };
  look(report->largeFiles);
  look(report->downloadFiles);
  look(report->securityFindings);
  for (const DuplicateFileGroup& group : report->duplicateGroups) look(group.files);
  auto now = report;
  auto skipped = withoutFreedRoom(report->skippedItems);
  if (!gone.empty() || skipped != report->skippedItems) {
    MacStorageInsightReport changed = report->removing(gone);
    changed.skippedItems = std::move(skipped);
    now = makeSharedLarge<MacStorageInsightReport>(std::move(changed));
  }
  return makeSharedLarge<InsightReview>(now, limits, [this](const std::vector<Path>& paths) {
    std::set<Path> eligible = scope.policy().eligiblePathKeys(paths);
    // A disk that doesn't answer now may do so when people choose what lies there.
    for (const Path& path : paths)
      if (!eligible.contains(path) && !doesAnswer(path)) eligible.insert(path);
    return eligible;
  });
}
