#pragma once

#include "CleanerCore/History/CleanupAuditChainLink.h"
#include "CleanerCore/Model/CleanResult.h"
#include "CleanerCore/Model/CleaningMode.h"

class ReportExportRedactor;
struct RestoreResult;
struct TrashPurgeResult;
enum class TrashPurgeScope;

enum class CleanupAuditOperation {
  clean,  ///< Moved to the Trash or deleted, from the Trash as well.
  restore,
};
constexpr auto enumNames(CleanupAuditOperation) {
  return caseNames("clean", "restore");
}

/// Where a run was started.
enum class CleanupAuditSource {
  cleanupDashboard,  ///< The cleanup screen, the Trash screen and everything automatic.
  macInsights,
  iOSSandbox,  ///< Only in histories from elsewhere.
};
constexpr auto enumNames(CleanupAuditSource) {
  return caseNames("cleanupDashboard", "macInsights", "iOSSandbox");
}

/// What started a run, if it wasn't the user on the cleanup or insights screen.
enum class CleanupAuditTrigger {
  autoClean,
  autoCleanTrashPurge,  ///< Deletes what automatic cleanup had moved to the Trash.
  manualTrashPurge,     ///< Deletes what the user had moved there from here.
  emptyTrash,
};
constexpr auto enumNames(CleanupAuditTrigger) {
  return caseNames("autoClean", "autoCleanTrashPurge", "manualTrashPurge", "emptyTrash");
}

/// One run that moved, deleted or restored things, as the history remembers it.
///
/// The history keeps entries in their stored form. Whoever appends one goes on with that form, too:
///
///     auto entry = CleanupAuditEntry::of(result, requested, source, mode, Date::now());
///     store.appendReportingSuccess(entry = entry.sanitizedForStorage());
struct CleanupAuditEntry {
  static constexpr size_t maximumSamplePaths = 5;
  static constexpr size_t maximumFailureReasons = 5;
  static constexpr size_t maximumRecordedCleanedItems = 20;

  // These stand in the place of texts that could name a phone or a tablet.
  static constexpr std::string_view deviceFileMoveFailureReason =
      "A device file could not be moved. Details are not recorded to keep device identifiers private.";
  static constexpr std::string_view deviceFileRestoreFailureReason =
      "A device file could not be restored. Details are not recorded to keep device identifiers private.";

  Uuid id = {};
  Date occurredAt = {};
  CleanupAuditOperation operation = {};
  CleanupAuditSource source = {};
  std::optional<CleaningMode> mode = {};  ///< Absent for restores.
  std::int64_t requestedItemCount = 0;
  std::int64_t requestedBytes = 0;
  std::int64_t succeededItemCount = 0;
  std::int64_t failedItemCount = 0;
  std::int64_t affectedBytes = 0;  ///< Of the items that were handled.
  bool wasCancelled = false;
  std::vector<std::string> samplePaths = {};  ///< Of the first things that were handled.
  std::vector<std::string> failureReasons = {};
  std::vector<CleanedItem> cleanedItems = {};           ///< Kept so that they can be restored.
  std::optional<CleanupAuditChainLink> chainLink = {};  ///< The store adds it.
  std::optional<CleanupAuditTrigger> trigger = {};
  bool isAffectedBytesLowerBound = false;  ///< Some sizes weren't fully known.

  /// An entry with these fields, its lists cut to what an entry holds.
  static CleanupAuditEntry make(CleanupAuditEntry fields);

  // What a run did. Backups and updates of phones and tablets count in all numbers, but no text names them.

  static CleanupAuditEntry of(const CleanResult& result, const std::vector<CleanupCandidate>& requested,
                              CleanupAuditSource source, CleaningMode mode, Date occurredAt);
  static CleanupAuditEntry of(const RestoreResult& result, const std::vector<CleanedItem>& requested,
                              CleanupAuditSource source, Date occurredAt);
  static CleanupAuditEntry of(const TrashPurgeResult& result, TrashPurgeScope scope, Date occurredAt);

  // Automatic cleanup chooses the ids of its entries before it starts, so that a run that was cut off can
  // be recorded later. Its entries name no paths and nothing to restore.

  static CleanupAuditEntry ofAutoClean(const CleanResult& result, const Uuid& recordID,
                                       const std::vector<CleanupCandidate>& requested, CleaningMode mode,
                                       Date occurredAt);
  /// From the numbers that a run left behind: the id, the date, the mode, the counts and the two flags.
  static CleanupAuditEntry ofAutoCleanTallies(CleanupAuditEntry tallies);
  /// The entry as automatic cleanup records it.
  CleanupAuditEntry autoCleanCopy(const Uuid& recordID) const;

  struct PurgeTallies {
    Uuid recordID = {};
    std::int64_t purgedItemCount = 0;
    std::int64_t purgedBytes = 0;
    std::int64_t failedItemCount = 0;
    std::int64_t failedBytes = 0;

    static constexpr auto fields() {
      return recordFields(field("recordID", &PurgeTallies::recordID),
                          field("purgedItemCount", &PurgeTallies::purgedItemCount),
                          field("purgedBytes", &PurgeTallies::purgedBytes),
                          field("failedItemCount", &PurgeTallies::failedItemCount),
                          field("failedBytes", &PurgeTallies::failedBytes));
    }
    bool operator==(const PurgeTallies&) const = default;
  };
  /// Of what automatic cleanup deleted from the Trash. Numbers below 0 count as 0.
  static CleanupAuditEntry ofAutoCleanPurge(const PurgeTallies& tallies, Date occurredAt);

  /// Things were deleted from the Trash, not moved there.
  bool isTrashPurge() const { return trigger && *trigger != CleanupAuditTrigger::autoClean; }
  /// What still lies in the Trash, as far as this entry knows.
  std::vector<CleanedItem> restorableCleanedItems() const;

  /// The entry without sample paths and without items that can't be restored, and without the places that
  /// failure reasons name. Done again it changes nothing.
  CleanupAuditEntry sanitizedForStorage() const;
  /// The same with the tokens of a whole list.
  CleanupAuditEntry sanitizedForStorage(ReportExportRedactor& redactor) const;

  CleanupAuditEntry withChainLink(std::optional<CleanupAuditChainLink> link) const;
  /// The entry with a fresh link to the next older one.
  CleanupAuditEntry chained(const std::optional<std::string>& previousEntryDigest) const;
  /// It has a link, and nothing that the link's first digest covers was changed.
  bool hasIntactEntryDigest() const;
  /// Something was changed that the link's second digest covers. False without one.
  bool hasDetailDigestMismatch() const;
  /// Its link fits it and `older`, the next older entry if there is one.
  bool isVerifiedAfter(const CleanupAuditEntry* older) const;

  static constexpr auto fields() {
    return recordFields(
        field("id", &CleanupAuditEntry::id), field("occurredAt", &CleanupAuditEntry::occurredAt),
        field("operation", &CleanupAuditEntry::operation), field("source", &CleanupAuditEntry::source),
        field("mode", &CleanupAuditEntry::mode),
        field("requestedItemCount", &CleanupAuditEntry::requestedItemCount),
        field("requestedBytes", &CleanupAuditEntry::requestedBytes),
        field("succeededItemCount", &CleanupAuditEntry::succeededItemCount),
        field("failedItemCount", &CleanupAuditEntry::failedItemCount),
        field("affectedBytes", &CleanupAuditEntry::affectedBytes),
        field("wasCancelled", &CleanupAuditEntry::wasCancelled),
        field("samplePaths", &CleanupAuditEntry::samplePaths),
        field("failureReasons", &CleanupAuditEntry::failureReasons),
        lenientField("cleanedItems", &CleanupAuditEntry::cleanedItems),
        lenientField("chainLink", &CleanupAuditEntry::chainLink),
        lenientField("trigger", &CleanupAuditEntry::trigger),
        lenientField("isAffectedBytesLowerBound", &CleanupAuditEntry::isAffectedBytesLowerBound));
  }
  Json toJson() const;
  static std::expected<CleanupAuditEntry, JsonError> fromJson(const Json& json);
  bool operator==(const CleanupAuditEntry&) const = default;
};

/// The order of the history, which its links follow: the latest first, and of one moment the greater id.
bool isNewer(const CleanupAuditEntry& entry, const CleanupAuditEntry& other);
void sortNewestFirst(std::vector<CleanupAuditEntry>& entries);
