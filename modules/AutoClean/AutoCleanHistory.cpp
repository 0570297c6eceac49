#include "AutoClean/AutoCleanHistory.h"

#include <algorithm>
#include <fmt/format.h>

#include "foundation/Log.h"

namespace {

/// Entries of one run lie at least so many seconds apart, also when the clock stands still or goes back.
constexpr double leastDistance = 0.001;

std::string_view phaseOf(const CleanupAuditEntry& entry) {
  return entry.isTrashPurge() ? "purge" : "clean";
}

}  // namespace

bool AutoCleanHistory::settleTallies() {
  const auto state = store_.loadState();
  if (!state) return true;
  const bool isCleanSettled = !state->pendingCleanAudit || record(state->pendingCleanAudit->auditEntry());
  const bool isPurgeSettled =
      !state->pendingPurgeAudit || record(CleanupAuditEntry::ofAutoCleanPurge(*state->pendingPurgeAudit, {}));
  return isCleanSettled && isPurgeSettled;
}

bool AutoCleanHistory::record(CleanupAuditEntry entry) {
  const Date now = Date::now();
  entry.occurredAt = lastDate_ ? std::max(now, *lastDate_ + leastDistance) : now;
  lastDate_ = entry.occurredAt;
  const auto known = history_.loadEntries();
  if (std::ranges::find(known, entry.id, &CleanupAuditEntry::id) == known.end()
      && !history_.appendReportingSuccess(entry)) {
    Log("AutoClean")
        .error(fmt::format("auto-clean {} record not written; tally kept for the next run", phaseOf(entry)));
    return false;
  }
  return dropTally(entry);
}

bool AutoCleanHistory::dropTally(const CleanupAuditEntry& recorded) const {
  const auto drop = [&](auto& tally) {
    if (!tally || tally->recordID != recorded.id) return false;
    tally.reset();
    return true;
  };
  const auto dropped = store_.updateState(
      [&](AutoCleanState& state) { return drop(state.pendingCleanAudit) || drop(state.pendingPurgeAudit); });
  if (dropped || dropped.error().kind == AutoCleanStoreError::refused) return true;
  logStateWriteFailure(fmt::format("clear {} tally", phaseOf(recorded)), "tally kept until the next run",
                       dropped.error());
  return false;
}
