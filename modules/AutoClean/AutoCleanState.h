#pragma once

#include <optional>
#include <vector>

#include "AutoClean/AutoCleanConfig.h"
#include "CleanerCore/History/CleanupAuditEntry.h"

/// A folder in which a coding agent worked.
struct KnownWorkingFolder {
  std::string path;  ///< Absolute and without links.
  Date lastSeen;

  static constexpr auto fields() {
    return recordFields(field("path", &KnownWorkingFolder::path),
                        field("lastSeen", &KnownWorkingFolder::lastSeen));
  }
  bool operator==(const KnownWorkingFolder&) const = default;
};

/// Something that automatic cleanup moved to the Trash.
struct TrashLedgerEntry {
  Uuid id;
  AutoCleanTargetKind kind = {};
  std::string originalPath;
  std::string trashPath;
  FileResourceIdentity identity;  ///< As it lies in the Trash: only this very item is ever emptied.
  std::int64_t sizeBytes = 0;
  Date trashedAt;
  bool isLeftToUser = false;  ///< The app never empties it.
  /// Else it may hold people's own files, as what earlier versions moved does, and what was used in the
  /// Trash.
  bool isOnlyOutput = false;

  TrashItem trashItem() const {
    return {.url = Path(trashPath), .identity = identity, .originalURL = Path(originalPath)};
  }

  static constexpr auto fields() {
    using T = TrashLedgerEntry;
    return recordFields(field("id", &T::id), field("kind", &T::kind), field("originalPath", &T::originalPath),
                        field("trashPath", &T::trashPath), field("identity", &T::identity),
                        field("sizeBytes", &T::sizeBytes), field("trashedAt", &T::trashedAt),
                        field("isLeftToUser", &T::isLeftToUser),
                        fieldOrDefault("isOnlyOutput", &T::isOnlyOutput));
  }
  bool operator==(const TrashLedgerEntry&) const = default;
};

/// What a run has cleaned up so far, until the history has it.
struct AutoCleanPendingCleanAudit {
  Uuid recordID;  ///< The id that its entry in the history gets.
  CleaningMode mode = {};
  std::int64_t requestedItemCount = 0;
  std::int64_t requestedBytes = 0;
  std::int64_t succeededItemCount = 0;
  std::int64_t failedItemCount = 0;
  std::int64_t affectedBytes = 0;
  bool wasCancelled = false;  ///< Also while nobody knows yet what became of the last item.
  bool isAffectedBytesLowerBound = false;

  CleanupAuditEntry auditEntry() const;

  static constexpr auto fields() {
    using T = AutoCleanPendingCleanAudit;
    return recordFields(
        field("recordID", &T::recordID), field("mode", &T::mode),
        field("requestedItemCount", &T::requestedItemCount), field("requestedBytes", &T::requestedBytes),
        field("succeededItemCount", &T::succeededItemCount), field("failedItemCount", &T::failedItemCount),
        field("affectedBytes", &T::affectedBytes), field("wasCancelled", &T::wasCancelled),
        fieldOrDefault("isAffectedBytesLowerBound", &T::isAffectedBytesLowerBound));
  }
  /// Leaves the last flag out unless it's set.
  Json toJson() const;
  bool operator==(const AutoCleanPendingCleanAudit&) const = default;
};

/// The same for what it emptied from the Trash.
using AutoCleanPendingPurgeAudit = CleanupAuditEntry::PurgeTallies;

/// What one run did.
struct AutoCleanRunSummary {
  Date finishedAt;
  std::int64_t trashedCount = 0;
  std::int64_t trashedBytes = 0;
  std::int64_t deletedCount = 0;  ///< At once, without the Trash.
  std::int64_t deletedBytes = 0;
  std::int64_t purgedCount = 0;  ///< Out of the Trash.
  std::int64_t purgedBytes = 0;
  std::int64_t skippedCount = 0;     ///< Left alone only this time.
  std::int64_t readLatelyCount = 0;  ///< Left alone only because something has read files in it.
  std::int64_t postponedCount = 0;   ///< Left for later, since enough waits in the Trash to be emptied.
  std::int64_t failedCount = 0;
  bool couldNotPurgeTrash = false;  ///< Something in the Trash could not be emptied.
  bool couldNotOpenTrash = false;

  static constexpr auto fields() {
    using T = AutoCleanRunSummary;
    return recordFields(field("finishedAt", &T::finishedAt), field("trashedCount", &T::trashedCount),
                        field("trashedBytes", &T::trashedBytes), field("deletedCount", &T::deletedCount),
                        field("deletedBytes", &T::deletedBytes), field("purgedCount", &T::purgedCount),
                        field("purgedBytes", &T::purgedBytes), field("skippedCount", &T::skippedCount),
                        fieldOrDefault("readLatelyCount", &T::readLatelyCount),
                        fieldOrDefault("postponedCount", &T::postponedCount),
                        field("failedCount", &T::failedCount),
                        field("couldNotPurgeTrash", &T::couldNotPurgeTrash),
                        fieldOrDefault("couldNotOpenTrash", &T::couldNotOpenTrash));
  }
  bool operator==(const AutoCleanRunSummary&) const = default;
};

/// What automatic cleanup remembers between its runs.
struct AutoCleanState {
  /// Turning cleanup on counts, too, but no run that was asked to end before it had come to everything.
  std::optional<Date> lastRunStartedAt = {};
  std::optional<AutoCleanRunSummary> lastSummary = {};
  std::vector<KnownWorkingFolder> workingFolders = {};  ///< The latest first.
  std::vector<TrashLedgerEntry> ledger = {};
  /// What has left the Trash. A run leaves alone what people put back, until somebody works with it.
  std::vector<TrashLedgerEntry> takenBack = {};
  /// Of a run that is going on or was cut off.
  std::optional<AutoCleanPendingCleanAudit> pendingCleanAudit = {};
  std::optional<AutoCleanPendingPurgeAudit> pendingPurgeAudit = {};

  static constexpr auto fields() {
    using T = AutoCleanState;
    return recordFields(field("lastRunStartedAt", &T::lastRunStartedAt),
                        field("lastSummary", &T::lastSummary), field("workingFolders", &T::workingFolders),
                        field("ledger", &T::ledger), fieldOrDefault("takenBack", &T::takenBack),
                        field("pendingCleanAudit", &T::pendingCleanAudit),
                        field("pendingPurgeAudit", &T::pendingPurgeAudit));
  }

  /// Fails for the state of a later version. What an earlier one moved is left to the user.
  static std::expected<AutoCleanState, JsonError> fromJson(const Json& json);
  bool operator==(const AutoCleanState&) const = default;
};
