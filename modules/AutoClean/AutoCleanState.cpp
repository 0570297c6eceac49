#include "AutoClean/AutoCleanState.h"

CleanupAuditEntry AutoCleanPendingCleanAudit::auditEntry() const {
  return CleanupAuditEntry::ofAutoCleanTallies({.id = recordID,
                                                .mode = mode,
                                                .requestedItemCount = requestedItemCount,
                                                .requestedBytes = requestedBytes,
                                                .succeededItemCount = succeededItemCount,
                                                .failedItemCount = failedItemCount,
                                                .affectedBytes = affectedBytes,
                                                .wasCancelled = wasCancelled,
                                                .isAffectedBytesLowerBound = isAffectedBytesLowerBound});
}

Json AutoCleanPendingCleanAudit::toJson() const {
  Json json = recordToJson(*this);
  if (!isAffectedBytesLowerBound) json.object()->erase("isAffectedBytesLowerBound");
  return json;
}

std::expected<AutoCleanState, JsonError> AutoCleanState::fromJson(const Json& json) {
  if (schemaVersionIsNewer(json)) return std::unexpected(JsonError{"from a later version"});
  auto state = recordFromJson<AutoCleanState>(json);
  if (state)
    for (TrashLedgerEntry& entry : state->ledger)
      entry.isLeftToUser = entry.isLeftToUser || !entry.isOnlyOutput;
  return state;
}
