#pragma once

#include <string>
#include <vector>

#include "CleanerCore/Model/CleanResult.h"
#include "CleanerCore/Model/CleaningMode.h"
#include "foundation/Uuid.h"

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

/// Ties an entry to the next older one, so that a changed entry shows.
struct CleanupAuditChainLink {
  std::string entryDigest = {};
  std::optional<std::string> previousEntryDigest = {};
  std::optional<std::string> detailDigest = {};

  static constexpr auto fields() {
    return recordFields(field("entryDigest", &CleanupAuditChainLink::entryDigest),
                        field("previousEntryDigest", &CleanupAuditChainLink::previousEntryDigest),
                        field("detailDigest", &CleanupAuditChainLink::detailDigest));
  }
  bool operator==(const CleanupAuditChainLink&) const = default;
};

/// One run that moved, deleted or restored things, as the history remembers it.
struct CleanupAuditEntry {
  Uuid id = {};
  Date occurredAt = {};
  CleanupAuditOperation operation = {};
  CleanupAuditSource source = {};
  std::optional<CleaningMode> mode = {};  ///< Absent for restores.
  std::int64_t requestedItemCount = 0;
  std::int64_t requestedBytes = 0;
  std::int64_t succeededItemCount = 0;
  std::int64_t failedItemCount = 0;
  std::int64_t affectedBytes = 0;
  bool wasCancelled = false;
  std::vector<std::string> samplePaths = {};     ///< Of things that were handled, 5 at most.
  std::vector<std::string> failureReasons = {};  ///< 5 at most.
  std::vector<CleanedItem> cleanedItems = {};    ///< Kept so that they can be restored, 20 at most.
  std::optional<CleanupAuditChainLink> chainLink = {};
  std::optional<CleanupAuditTrigger> trigger = {};
  bool isAffectedBytesLowerBound = false;

  bool operator==(const CleanupAuditEntry&) const = default;
};
