/*
 * Compares the latest completed cleanup in the history with a later scan and judges how much has
 * come back. `of` fills one observation step by step and leaves at the first assessment that
 * applies, so the order of its checks decides which one wins. Matching candidate ids give the
 * verdict; the sums by category are only reported beside it.
 */
#include "CleanerCore/Unused/CleanupReappearanceObservation.h"

#include <algorithm>
#include <set>
#include <tuple>
#include <unordered_set>

#include "text/Texts.h"

namespace {

using Paths = std::unordered_set<Path>;

/// Of several at one time, the one with the smallest id, so that every order of the history gives the same.
const CleanupAuditEntry* latestCompletedCleanup(const std::vector<CleanupAuditEntry>& entries) {
  const CleanupAuditEntry* latest = nullptr;
  for (const CleanupAuditEntry& entry : entries) {
    if (entry.operation != CleanupAuditOperation::clean || entry.succeededItemCount <= 0
        || entry.wasCancelled)
      continue;
    // The ids are swapped between the two sides: a later time wins, and at equal times the smaller
    // id. If `latest` has id "b" and an entry of the same time has "a", "a" replaces it.
    if (!latest || std::tie(latest->occurredAt, entry.id) < std::tie(entry.occurredAt, latest->id))
      latest = &entry;
  }
  return latest;
}

void addSamplePaths(const CleanupAuditEntry& entry, Paths& paths) {
  // Blank texts are skipped, so a restore with nothing but blank samples counts as one that names
  // no paths.
  for (const std::string& text : entry.samplePaths)
    if (!trimmed(text).empty()) paths.insert(Path(text).standardized());
}

bool restoreMayExplainReappearance(const CleanupAuditEntry& cleanup,
                                   const std::vector<CleanupAuditEntry>& entries) {
  Paths cleaned;
  for (const CleanedItem& item : cleanup.cleanedItems) cleaned.insert(item.candidate.url.standardized());
  addSamplePaths(cleanup, cleaned);

  return std::ranges::any_of(entries, [&](const CleanupAuditEntry& entry) {
    if (entry.operation != CleanupAuditOperation::restore || entry.succeededItemCount <= 0
        || entry.occurredAt <= cleanup.occurredAt)
      return false;
    // A restore from the same source is enough, whatever paths it names.
    if (entry.source == cleanup.source) return true;
    Paths restored;
    addSamplePaths(entry, restored);
    // A stored restore doesn't say what it brought back, so it may have been this.
    return restored.empty()
           || std::ranges::any_of(restored, [&](const Path& path) { return cleaned.contains(path); });
  });
}

struct Found {
  std::int64_t bytes = 0;
  std::int64_t count = 0;

  void add(const CleanupCandidate& candidate) {
    // A negative size adds no bytes, but the candidate still counts as one item.
    bytes = saturatingSum(bytes, std::max<std::int64_t>(candidate.sizeBytes, 0));
    ++count;
  }
};

}  // namespace

CleanupReappearanceObservation CleanupReappearanceObservation::of(
    const std::vector<CleanupAuditEntry>& auditEntries, const ScanReport& followUpReport) {
  using enum Assessment;
  CleanupReappearanceObservation observation = {.observedAt = followUpReport.scannedAt};
  // Returns a copy of what has been filled in so far, so fields must be set before it's called.
  // Those of later steps keep their defaults.
  const auto finish = [&](Assessment assessment) {
    observation.assessment = assessment;
    return observation;
  };

  const CleanupAuditEntry* cleanup = latestCompletedCleanup(auditEntries);
  if (!cleanup) return finish(noRecentCleanup);
  observation.cleanupSource = cleanup->source;
  observation.cleanedAt = cleanup->occurredAt;
  observation.recordedCleanedItemCount = std::ssize(cleanup->cleanedItems);
  observation.recordedCleanedBytes =
      std::max<std::int64_t>(saturatingTotal(cleanup->cleanedItems, &CleanedItem::sizeBytes), 0);
  // From here on the recorded bytes are above 0, so the ratio at the end has a value.
  if (observation.recordedCleanedBytes == 0) return finish(noRecordedCleanedItems);
  if (followUpReport.scannedAt <= cleanup->occurredAt) return finish(awaitingFollowupScan);

  // These are views of the strings in `auditEntries`, which outlives the set.
  std::unordered_set<std::string_view> ids;
  std::set<CleanupCategory> categories;
  for (const CleanedItem& item : cleanup->cleanedItems) {
    ids.insert(item.candidate.id);
    categories.insert(item.candidate.category);
  }
  Found samePath;
  Found sameCategory;
  for (const CleanupCandidate& candidate : followUpReport.candidates) {
    // One candidate can count in both sums.
    if (ids.contains(candidate.id)) samePath.add(candidate);
    if (categories.contains(candidate.category)) sameCategory.add(candidate);
  }
  observation.samePathReappearedBytes = samePath.bytes;
  observation.samePathReappearedItemCount = samePath.count;
  observation.categoryReappearedBytes = sameCategory.bytes;
  observation.categoryReappearedItemCount = sameCategory.count;

  // Restores are only considered once something is back, so without that they can't make the
  // result ambiguous.
  if (samePath.bytes == 0) return finish(noSamePathReappearance);
  if (restoreMayExplainReappearance(*cleanup, auditEntries)) return finish(ambiguousAfterRestore);
  // With 1000 bytes recorded, 400 back give 0.4 and a partial reappearance; 500 give 0.5, which is
  // already substantial.
  return finish(observation.samePathReappearanceRatio() >= 0.5 ? substantialReappearance
                                                               : partialReappearance);
}
