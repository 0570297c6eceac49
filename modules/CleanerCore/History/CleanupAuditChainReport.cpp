/*
 * Walks the history from its oldest entry, checks each link against the entry before it, and finds
 * the entry unlinked, broken or verified.
 */
#include "CleanerCore/History/CleanupAuditChainReport.h"

CleanupAuditChainReport CleanupAuditChainReport::verifying(const std::vector<CleanupAuditEntry>& entries) {
  using enum CleanupAuditChainStatus;
  CleanupAuditChainReport report;
  const CleanupAuditEntry* older = nullptr;
  for (auto entry = entries.rbegin(); entry != entries.rend(); older = &*entry++) {
    if (!entry->chainLink) {
      ++report.unverifiableEntryCount;
    } else if (!entry->isVerifiedAfter(older)) {
      if (!report.firstBrokenEntryID) report.firstBrokenEntryID = entry->id;
    } else {
      ++report.verifiedEntryCount;
      if (!entry->chainLink->detailDigest) ++report.detailUncoveredEntryCount;
    }
  }
  // Broken outranks unverifiable because it is set last; an empty history stays intact.
  if (report.unverifiableEntryCount > 0) report.status = unverifiable;
  if (report.firstBrokenEntryID) report.status = broken;
  return report;
}
