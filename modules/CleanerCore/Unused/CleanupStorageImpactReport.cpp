/*
 * Turns an audit entry into a report of what a cleanup did to storage: `of` copies the entry's
 * numbers, `make` raises negative ones to 0, and the measures at the end set affected bytes
 * against expected ones.
 */
#include "CleanerCore/Unused/CleanupStorageImpactReport.h"

#include <algorithm>

CleanupStorageImpactReport CleanupStorageImpactReport::make(CleanupStorageImpactReport fields) {
  // A count of -3 becomes 0. Nothing else is checked, so succeeded and failed items need not add
  // up to the requested ones.
  for (std::int64_t* number : {&fields.requestedItemCount, &fields.succeededItemCount,
                               &fields.failedItemCount, &fields.expectedBytes, &fields.affectedBytes})
    *number = std::max<std::int64_t>(*number, 0);
  return fields;
}

std::optional<CleanupStorageImpactReport> CleanupStorageImpactReport::of(const CleanupAuditEntry& entry) {
  if (entry.operation == CleanupAuditOperation::restore) return std::nullopt;
  return make({.source = entry.source,
               .mode = entry.mode,
               .occurredAt = entry.occurredAt,
               .requestedItemCount = entry.requestedItemCount,
               .succeededItemCount = entry.succeededItemCount,
               .failedItemCount = entry.failedItemCount,
               .expectedBytes = entry.requestedBytes,
               .affectedBytes = entry.affectedBytes,
               .wasCancelled = entry.wasCancelled});
}

std::int64_t CleanupStorageImpactReport::unaffectedBytes() const {
  // With more affected than expected, say 120 bytes of 100, this gives 0 and not -20.
  return std::max<std::int64_t>(expectedBytes - affectedBytes, 0);
}

std::optional<double> CleanupStorageImpactReport::affectedFraction() const {
  return shareOf(affectedBytes, expectedBytes);
}
