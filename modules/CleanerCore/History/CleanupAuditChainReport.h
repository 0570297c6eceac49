#pragma once

#include "CleanerCore/History/CleanupAuditEntry.h"

enum class CleanupAuditChainStatus {
  intact,
  unverifiable,  ///< Nothing is wrong, but some entries have no link.
  broken,        ///< An entry was changed or removed.
};
constexpr auto enumNames(CleanupAuditChainStatus) {
  return caseNames("intact", "unverifiable", "broken");
}

/// What the links of a history say about it.
struct CleanupAuditChainReport {
  CleanupAuditChainStatus status = {};
  std::int64_t verifiedEntryCount = 0;
  std::int64_t unverifiableEntryCount = 0;      ///< Without a link.
  std::optional<Uuid> firstBrokenEntryID = {};  ///< The oldest.
  std::int64_t detailUncoveredEntryCount = 0;   ///< Verified, but for their details.

  /// Checks entries in the order in which the store keeps them; any other reports a broken chain.
  static CleanupAuditChainReport verifying(const std::vector<CleanupAuditEntry>& entries);

  static constexpr auto fields() {
    return recordFields(
        field("status", &CleanupAuditChainReport::status),
        field("verifiedEntryCount", &CleanupAuditChainReport::verifiedEntryCount),
        field("unverifiableEntryCount", &CleanupAuditChainReport::unverifiableEntryCount),
        field("firstBrokenEntryID", &CleanupAuditChainReport::firstBrokenEntryID),
        field("detailUncoveredEntryCount", &CleanupAuditChainReport::detailUncoveredEntryCount));
  }
  bool operator==(const CleanupAuditChainReport&) const = default;
};
