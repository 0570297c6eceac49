#pragma once

#include "CleanerCore/History/CleanupAuditEntry.h"
#include "CleanerCore/Model/ScanReport.h"

/// Whether what the latest completed cleanup removed has come back since, as a later scan shows it.
struct CleanupReappearanceObservation {
  enum class Assessment {
    noRecentCleanup,
    noRecordedCleanedItems,
    awaitingFollowupScan,    ///< The scan is not later than the cleanup.
    ambiguousAfterRestore,   ///< Things are back, but somebody may have restored them.
    noSamePathReappearance,  ///< None of them is back at its place.
    partialReappearance,     ///< Less than half of the bytes are.
    substantialReappearance,
  };

  Assessment assessment = Assessment::noRecentCleanup;
  std::optional<CleanupAuditSource> cleanupSource = {};
  std::optional<Date> cleanedAt = {};
  Date observedAt = {};
  std::int64_t recordedCleanedBytes = 0;
  std::int64_t recordedCleanedItemCount = 0;
  /// What is back at its place, in its category.
  std::int64_t samePathReappearedBytes = 0;
  std::int64_t samePathReappearedItemCount = 0;
  /// Whatever was found in the categories of the cleanup.
  std::int64_t categoryReappearedBytes = 0;
  std::int64_t categoryReappearedItemCount = 0;

  /// Judges by the history, in any order, and a scan.
  static CleanupReappearanceObservation of(const std::vector<CleanupAuditEntry>& auditEntries,
                                           const ScanReport& followUpReport);

  /// How much of the removed bytes is back, from 0 to 1; nothing when none were recorded.
  std::optional<double> samePathReappearanceRatio() const {
    return shareOf(samePathReappearedBytes, recordedCleanedBytes);
  }
  /// Whether a later scan can no longer be what is missing.
  bool isSettled() const {
    return assessment != Assessment::noRecentCleanup && assessment != Assessment::awaitingFollowupScan;
  }

  bool operator==(const CleanupReappearanceObservation&) const = default;
};
constexpr auto enumNames(CleanupReappearanceObservation::Assessment) {
  return caseNames("noRecentCleanup", "noRecordedCleanedItems", "awaitingFollowupScan",
                   "ambiguousAfterRestore", "noSamePathReappearance", "partialReappearance",
                   "substantialReappearance");
}
