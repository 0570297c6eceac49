#include "AutoClean/AutoCleanTarget.h"

#include <algorithm>
#include <iterator>

#include "AutoClean/PileTally.h"
#include "CleanerCore/Safety/CleanupFreshnessProbe.h"
#include "foundation/FileStatus.h"
#include "foundation/Numbers.h"

std::int64_t countOf(const AutoCleanSkipTally& tally, const std::set<AutoCleanSkipReason>& reasons) {
  return saturatingTotal(tally,
                         [&](const auto& entry) { return reasons.contains(entry.first) ? entry.second : 0; });
}

std::int64_t countExceptInUse(const AutoCleanSkipTally& tally) {
  return saturatingTotal(tally, [](const auto& entry) {
    const bool isInUse =
        entry.first == AutoCleanSkipReason::notStaleYet || entry.first == AutoCleanSkipReason::readLately;
    return isInUse ? 0 : entry.second;
  });
}

ScanLocation AutoCleanTarget::locationFor(AutoCleanTargetKind kind, const Path& root) {
  return ScanLocation::make({.rootURL = root,
                             .category = kind == AutoCleanTargetKind::xcodeDerivedData
                                             ? CleanupCategory::xcodeDerivedData
                                             : CleanupCategory::developerToolCaches,
                             .safety = CleanupSafety::caution,
                             .includesHiddenFiles = true,
                             .includesPackageDescendants = true,
                             .maximumInventoryItems = ScanLocation::mostInventoryItems});
}

std::expected<AutoCleanTarget, AutoCleanSkipReason> AutoCleanTarget::of(const Path& folder,
                                                                        AutoCleanTargetKind kind,
                                                                        const ScanLocation& location,
                                                                        Date staleBefore) {
  using enum AutoCleanSkipReason;
  const PileTally tally = PileTally::measure(folder);
  if (!tally.names.areAllBuilt()) return std::unexpected(containsDeliverable);
  if (!tally.isComplete || !isWritableFolder(folder)) return std::unexpected(couldNotMeasure);
  // Asked last, so that it tells of whatever came in during the look before.
  const auto newest = CleanupFreshnessProbe::probe(folder, CleanupScope({location}).policy());
  const auto identity = FileResourceIdentity::of(folder);
  if (!newest || !identity) return std::unexpected(couldNotMeasure);
  const auto status = FileStatus::of(folder);
  if (!status) return std::unexpected(couldNotMeasure);
  const std::optional<Date> own = std::max(*newest, status->changed);
  if (std::max(own, tally.latestArrival) >= staleBefore) return std::unexpected(notStaleYet);
  if (tally.latestReading >= staleBefore) return std::unexpected(readLately);
  return AutoCleanTarget{.kind = kind,
                         .candidate = CleanupCandidate::make({.url = folder,
                                                              .category = location.category,
                                                              .sizeBytes = tally.bytes,
                                                              .lastModified = *newest,
                                                              .resourceIdentity = identity,
                                                              .safety = location.safety}),
                         .location = location,
                         .contentModified = tally.newestModification};
}

void AutoCleanSearch::record(std::expected<AutoCleanTarget, AutoCleanSkipReason> measured) {
  if (measured) {
    targets.push_back(*std::move(measured));
  } else {
    addSkips(measured.error(), 1);
  }
}

void AutoCleanSearch::addSkips(AutoCleanSkipReason reason, std::int64_t count) {
  if (count > 0) skipped[reason] = saturatingSum(skipped[reason], count);
}

void AutoCleanSearch::append(AutoCleanSearch other) {
  std::ranges::move(other.targets, std::back_inserter(targets));
  for (const auto& [reason, count] : other.skipped) addSkips(reason, count);
}
