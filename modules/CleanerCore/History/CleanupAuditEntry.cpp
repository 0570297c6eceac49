/*
 * Makes the history entries for cleanups, restores and purges of the trash, and readies them for
 * storage and for the chain of digests. Counts and bytes cover the whole result, while the lists
 * of paths, reasons and items are cut to their maximums and don't tell of device files where
 * `recorded` or `reasons` fills them. An entry has to be in its final form, sanitized and with its
 * final id, before `chained` computes its link, since the digests cover the id and the recorded
 * items. Reading an entry back cuts the lists again, which changes nothing in one that was cut
 * before.
 */
#include "CleanerCore/History/CleanupAuditEntry.h"

#include <algorithm>
#include <tuple>

#include "CleanerCore/Model/ReportExportRedactor.h"
#include "CleanerCore/Model/RestoreResult.h"
#include "CleanerCore/Model/TrashPurgeResult.h"
#include "CleanerCore/Scan/DeviceFileRootMatch.h"
#include "text/Texts.h"

namespace {

template <class T>
void cut(std::vector<T>& list, size_t maximum) {
  if (list.size() > maximum) list.resize(maximum);
}

std::int64_t countOf(const auto& list) {
  return static_cast<std::int64_t>(list.size());
}

bool isDeviceFile(const CleanedItem& item) {
  return DeviceFileRootMatch::isDeviceFileCandidate(item.candidate);
}
// Either end is enough: what was cleaned may have been a device file, or the place it went back to
// may be inside such a root.
bool isDeviceFile(const RestoredCleanedItem& item) {
  return isDeviceFile(item.cleanedItem) || DeviceFileRootMatch::isInsideDeviceFileRoot(item.restoredURL);
}

/// The first items that may be told of, at most `maximum`, each as `describe` gives it.
template <class Item>
auto recorded(const std::vector<Item>& items, size_t maximum, auto describe) {
  // The decay matters for `std::identity`, which returns a reference: the list then holds copies
  // of the items.
  std::vector<std::decay_t<std::invoke_result_t<decltype(describe), const Item&>>> recorded;
  for (const Item& item : items) {
    // The limit counts what was recorded, not what was looked at, so hidden items take up no
    // places: with a maximum of 2, a device file followed by a, b and c gives a and b.
    if (recorded.size() == maximum) break;
    if (!isDeviceFile(item)) recorded.push_back(describe(item));
  }
  return recorded;
}

/// Why the first of `failures` failed; `hidden` stands for those that may not be told of.
template <class Failure>
std::vector<std::string> reasons(const std::vector<Failure>& failures, auto candidateOf,
                                 std::string_view hidden) {
  std::vector<std::string> reasons;
  for (const Failure& failure : failures) {
    // Unlike in `recorded`, a hidden failure does take up a place, since it is still told of, by
    // the text in `hidden`.
    if (reasons.size() == CleanupAuditEntry::maximumFailureReasons) break;
    const bool isHidden = DeviceFileRootMatch::isDeviceFileCandidate(std::invoke(candidateOf, failure));
    reasons.push_back(isHidden ? std::string(hidden) : failure.reason);
  }
  return reasons;
}

// Only the search for the scheme ignores case; the two path checks get the text as it is.
bool namesPlace(const std::string& text) {
  return lowercased(text).contains("file://") || containsHomeRelativePath(text) || containsAbsolutePath(text);
}

/// Reasons end with the place that they are about. One without words before it becomes a token.
std::string withoutPlace(const std::string& reason, ReportExportRedactor& redactor) {
  // Tries the last colon first, to keep as many words as it can, and moves left while the words
  // still name a place. "Can't move: /a/b: denied" fails at the second colon because of the path,
  // and so becomes "Can't move: " with `omittedPlace` after it. A colon at the very start ends the
  // search, as nothing is before it and `colon - 1` would wrap around.
  for (size_t colon = reason.rfind(": "); colon != reason.npos && colon > 0;
       colon = reason.rfind(": ", colon - 1))
    if (std::string words = reason.substr(0, colon + 2); !namesPlace(words))
      return words.append(omittedPlace);
  return redactor.redactText(reason, "audit-failure-reason");
}

}  // namespace

// Keeps the first elements of each list and leaves all other fields alone, so calling it again has
// no effect.
CleanupAuditEntry CleanupAuditEntry::make(CleanupAuditEntry fields) {
  cut(fields.samplePaths, maximumSamplePaths);
  cut(fields.failureReasons, maximumFailureReasons);
  cut(fields.cleanedItems, maximumRecordedCleanedItems);
  return fields;
}

// Device files count in the numbers and bytes but are left out of the sample paths and the
// recorded items. The lists need no `make`, because `recorded` and `reasons` already stop at the
// maximums.
CleanupAuditEntry CleanupAuditEntry::of(const CleanResult& result,
                                        const std::vector<CleanupCandidate>& requested,
                                        CleanupAuditSource source, CleaningMode mode, Date occurredAt) {
  const auto hasUnreadContent = [](const CleanedItem& item) { return item.candidate.hasUnreadContent; };
  return {
      .id = Uuid::random(),
      .occurredAt = occurredAt,
      .operation = CleanupAuditOperation::clean,
      .source = source,
      .mode = mode,
      .requestedItemCount = countOf(requested),
      .requestedBytes = saturatingTotal(requested, &CleanupCandidate::sizeBytes),
      .succeededItemCount = countOf(result.cleanedItems),
      .failedItemCount = countOf(result.failedItems),
      .affectedBytes = result.cleanedBytes(),
      .wasCancelled = result.wasCancelled,
      .samplePaths = recorded(result.cleanedItems, maximumSamplePaths,
                              [](const CleanedItem& item) { return item.candidate.url.bytes(); }),
      .failureReasons = reasons(result.failedItems, &FailedCleanItem::candidate, deviceFileMoveFailureReason),
      .cleanedItems = recorded(result.cleanedItems, maximumRecordedCleanedItems, std::identity()),
      .isAffectedBytesLowerBound = std::ranges::any_of(result.cleanedItems, hasUnreadContent)};
}

CleanupAuditEntry CleanupAuditEntry::of(const RestoreResult& result,
                                        const std::vector<CleanedItem>& requested, CleanupAuditSource source,
                                        Date occurredAt) {
  // Remade items count neither as failed nor as requested. With 5 requested, 3 restored and 2
  // failures of which one is remade, the entry says 4 requested, 3 succeeded and 1 failed. The
  // bytes requested are lowered in the same way.
  std::vector<FailedRestoreItem> remade, failed;
  std::ranges::partition_copy(result.failedItems, std::back_inserter(remade), std::back_inserter(failed),
                              &FailedRestoreItem::isRemade);
  const auto candidateOf = [](const FailedRestoreItem& item) { return item.cleanedItem.candidate; };
  const auto hasUnreadContent = [](const RestoredCleanedItem& item) {
    return item.cleanedItem.candidate.hasUnreadContent;
  };
  return {.id = Uuid::random(),
          .occurredAt = occurredAt,
          .operation = CleanupAuditOperation::restore,
          .source = source,
          .requestedItemCount = countOf(requested) - countOf(remade),
          .requestedBytes = saturatingTotal(requested, &CleanedItem::sizeBytes)
                            - saturatingTotal(remade, &FailedRestoreItem::sizeBytes),
          .succeededItemCount = countOf(result.restoredItems),
          .failedItemCount = countOf(failed),
          .affectedBytes = result.restoredBytes(),
          .wasCancelled = result.wasCancelled,
          .samplePaths = recorded(result.restoredItems, maximumSamplePaths,
                                  [](const RestoredCleanedItem& item) { return item.restoredURL.bytes(); }),
          .failureReasons = reasons(failed, candidateOf, deviceFileRestoreFailureReason),
          .isAffectedBytesLowerBound = std::ranges::any_of(result.restoredItems, hasUnreadContent)};
}

// Records no paths or items, only numbers and reasons. The reasons are all copied first, and
// `make` then cuts them to the maximum.
CleanupAuditEntry CleanupAuditEntry::of(const TrashPurgeResult& result, TrashPurgeScope scope,
                                        Date occurredAt) {
  using enum CleanupAuditTrigger;
  CleanupAuditEntry entry = {.id = Uuid::random(),
                             .occurredAt = occurredAt,
                             .operation = CleanupAuditOperation::clean,
                             .source = CleanupAuditSource::cleanupDashboard,
                             .mode = CleaningMode::deletePermanently,
                             .requestedItemCount = countOf(result.requested),
                             .requestedBytes = result.requestedBytes(),
                             .succeededItemCount = countOf(result.purged),
                             .failedItemCount = countOf(result.failed),
                             .affectedBytes = result.purgedBytes(),
                             .wasCancelled = result.wasStopped,
                             .trigger = scope == TrashPurgeScope::wholeTrash ? emptyTrash : manualTrashPurge,
                             .isAffectedBytesLowerBound = result.isPurgedBytesLowerBound()};
  for (const TrashPurgeFailure& failure : result.failed) entry.failureReasons.push_back(failure.reason);
  return make(std::move(entry));
}

// Makes a full entry first and then strips it, so the numbers are reckoned just as for a cleanup
// by hand; `recordID` replaces the random id.
CleanupAuditEntry CleanupAuditEntry::ofAutoClean(const CleanResult& result, const Uuid& recordID,
                                                 const std::vector<CleanupCandidate>& requested,
                                                 CleaningMode mode, Date occurredAt) {
  return of(result, requested, CleanupAuditSource::cleanupDashboard, mode, occurredAt)
      .autoCleanCopy(recordID);
}

// The counts, the mode and the failure reasons stay; only what names single items goes. Do this
// before linking, as the id, the trigger and the items are all covered by digests.
CleanupAuditEntry CleanupAuditEntry::autoCleanCopy(const Uuid& recordID) const {
  CleanupAuditEntry copy = *this;
  copy.id = recordID;
  copy.trigger = CleanupAuditTrigger::autoClean;
  copy.samplePaths.clear();
  copy.cleanedItems.clear();
  return make(std::move(copy));
}

// Sets operation and source whatever the tallies say, but keeps their id, mode and numbers.
CleanupAuditEntry CleanupAuditEntry::ofAutoCleanTallies(CleanupAuditEntry tallies) {
  tallies.operation = CleanupAuditOperation::clean;
  tallies.source = CleanupAuditSource::cleanupDashboard;
  return tallies.autoCleanCopy(tallies.id);
}

CleanupAuditEntry CleanupAuditEntry::ofAutoCleanPurge(const PurgeTallies& tallies, Date occurredAt) {
  // Negative tallies count as zero, so -1 purged and 2 failed give 2 requested, not 1. The number
  // requested is the sum of purged and failed.
  const auto counted = [](std::int64_t number) { return std::max<std::int64_t>(number, 0); };
  const std::int64_t purgedCount = counted(tallies.purgedItemCount),
                     purgedBytes = counted(tallies.purgedBytes),
                     failedCount = counted(tallies.failedItemCount);
  return {.id = tallies.recordID,
          .occurredAt = occurredAt,
          .operation = CleanupAuditOperation::clean,
          .source = CleanupAuditSource::cleanupDashboard,
          .mode = CleaningMode::deletePermanently,
          .requestedItemCount = saturatingSum(purgedCount, failedCount),
          .requestedBytes = saturatingSum(purgedBytes, counted(tallies.failedBytes)),
          .succeededItemCount = purgedCount,
          .failedItemCount = failedCount,
          .affectedBytes = purgedBytes,
          .trigger = CleanupAuditTrigger::autoCleanTrashPurge};
}

// Of a cleanup that mixed both ways, only the items that went to the trash come back. Restores and
// permanent deletions give an empty list, whatever items they hold.
std::vector<CleanedItem> CleanupAuditEntry::restorableCleanedItems() const {
  if (operation == CleanupAuditOperation::restore || mode == CleaningMode::deletePermanently) return {};
  std::vector<CleanedItem> items;
  std::ranges::copy_if(cleanedItems, std::back_inserter(items), &CleanedItem::wasMovedToTrash);
  return items;
}

// Uses a redactor of its own, so nothing carries over from one entry to the next; pass one to the
// other overload to share it between entries.
CleanupAuditEntry CleanupAuditEntry::sanitizedForStorage() const {
  ReportExportRedactor redactor;
  return sanitizedForStorage(redactor);
}

// Link an entry after this and not before: dropping items that can't be restored changes the text
// below both digests. Reasons that name no place stay word for word.
CleanupAuditEntry CleanupAuditEntry::sanitizedForStorage(ReportExportRedactor& redactor) const {
  CleanupAuditEntry stored = *this;
  stored.samplePaths.clear();
  stored.cleanedItems = restorableCleanedItems();
  for (std::string& reason : stored.failureReasons)
    if (namesPlace(reason)) reason = withoutPlace(reason, redactor);
  return make(std::move(stored));
}

// Takes the link as given and checks nothing; `chained` is the one that computes it.
CleanupAuditEntry CleanupAuditEntry::withChainLink(std::optional<CleanupAuditChainLink> link) const {
  CleanupAuditEntry copy = *this;
  copy.chainLink = std::move(link);
  return make(std::move(copy));
}

CleanupAuditEntry CleanupAuditEntry::chained(const std::optional<std::string>& previousEntryDigest) const {
  // The lists are cut before the digests are taken. Otherwise an entry with too many items would
  // be cut by `fromJson` when read back and no longer match its own digest.
  CleanupAuditEntry entry = make(*this);
  std::string digest = CleanupAuditChainLink::entryDigestOf(entry, previousEntryDigest);
  std::string detailDigest = CleanupAuditChainLink::detailDigestOf(entry, digest);
  entry.chainLink = {std::move(digest), previousEntryDigest, std::move(detailDigest)};
  return entry;
}

// Uses the previous digest that the entry itself recorded, so this tells of changes to this entry
// but nothing about its neighbour.
bool CleanupAuditEntry::hasIntactEntryDigest() const {
  return chainLink
         && chainLink->entryDigest
                == CleanupAuditChainLink::entryDigestOf(*this, chainLink->previousEntryDigest);
}

// A link without a detail digest is no mismatch; `CleanupAuditChainReport` counts such entries
// separately.
bool CleanupAuditEntry::hasDetailDigestMismatch() const {
  return chainLink && chainLink->detailDigest
         && chainLink->detailDigest != CleanupAuditChainLink::detailDigestOf(*this, chainLink->entryDigest);
}

// The first check also makes sure that there is a link to read below. The two entries are compared
// only when both digests are there. If the middle one of three linked entries is removed, the
// newest still names its digest, which isn't that of the oldest, and so fails.
bool CleanupAuditEntry::isVerifiedAfter(const CleanupAuditEntry* older) const {
  if (!hasIntactEntryDigest() || hasDetailDigestMismatch()) return false;
  return !older || !older->chainLink || !chainLink->previousEntryDigest
         || chainLink->previousEntryDigest == older->chainLink->entryDigest;
}

Json CleanupAuditEntry::toJson() const {
  Json json = recordToJson(*this);
  // Written only when true, so an entry without the flag and one where it is false look the same
  // in the file.
  if (!isAffectedBytesLowerBound) json.object()->erase("isAffectedBytesLowerBound");
  return json;
}

std::expected<CleanupAuditEntry, JsonError> CleanupAuditEntry::fromJson(const Json& json) {
  auto entry = recordFromJson<CleanupAuditEntry>(json);
  if (!entry) return entry;
  // The digest covered a value that couldn't be read. Without it the entry shows as changed otherwise.
  const Json* const isLowerBound = json.member("isAffectedBytesLowerBound");
  // A trigger that is in the JSON but not in the entry wasn't understood, and a flag that isn't a
  // boolean couldn't be read. Only the detail digest goes, because the entry digest covers neither
  // value; the entry can still be verified and then counts as one with uncovered details.
  if ((!entry->trigger && json.member("trigger")) || (isLowerBound && !isLowerBound->boolean()))
    if (entry->chainLink) entry->chainLink->detailDigest.reset();
  return make(*std::move(entry));
}

// The id decides between entries of the same time, so their order doesn't depend on how they came
// in.
bool isNewer(const CleanupAuditEntry& entry, const CleanupAuditEntry& other) {
  return std::tie(entry.occurredAt, entry.id) > std::tie(other.occurredAt, other.id);
}

// Gives the order that `CleanupAuditChainLink::rechain` and `CleanupAuditChainReport::verifying`
// expect, so sort before linking or checking.
void sortNewestFirst(std::vector<CleanupAuditEntry>& entries) {
  std::ranges::stable_sort(entries, isNewer);
}
