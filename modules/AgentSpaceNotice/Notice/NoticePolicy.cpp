/*
 * Compares the present disk state with a session's trace to decide whether to notify, search again
 * or refresh the trace. The functions change nothing, so these limits hold only as far as the
 * trace is updated after each notice and search.
 */
#include "AgentSpaceNotice/Notice/NoticePolicy.h"

#include "foundation/Numbers.h"

namespace {

// Seconds.
constexpr double minimumRepeatInterval = 900;
constexpr double minimumSearchInterval = 900;
constexpr double refreshInterval = 300;
constexpr double otherSessionWindow = 1800;

constexpr std::int64_t minimumRepeatDrop = 1'000'000'000;

/// Also true for a date that lies ahead: a clock was set, and we can't tell.
bool isWithin(double seconds, std::optional<Date> date, Date now) {
  return date && now - *date < seconds;
}

}  // namespace

NoticeNeed NoticePolicy::need(SpaceLevel level, std::optional<std::int64_t> freeBytes,
                              const SessionTrace* trace, Date now) {
  using enum NoticeNeed;
  if (level == SpaceLevel::roomy) return none;
  // A worse level notifies at once, without regard to the repeat interval.
  if (!trace || !trace->lastNotifiedLevel || *trace->lastNotifiedLevel < level) return notify;
  if (level != SpaceLevel::low) return none;
  if (!freeBytes || !trace->lastNotifiedFreeBytes || !trace->lastNotifiedAt) return none;
  if (isWithin(minimumRepeatInterval, trace->lastNotifiedAt, now)) return none;
  // The drop counts from the last notice and has to exceed 1 GB: from 8 GB down to 7 GB stays
  // silent, down to 6.9 GB asks for a notice with candidates. Without a usable difference there is
  // no repeat.
  const auto drop = exactDifference(*trace->lastNotifiedFreeBytes, *freeBytes);
  return drop && *drop > minimumRepeatDrop ? notifyIfCandidates : none;
}

bool NoticePolicy::maySearch(const SessionTrace* trace, Date now) {
  return !trace
         || (!isWithin(minimumSearchInterval, trace->lastEmptySearchAt, now)
             && !isWithin(minimumSearchInterval, trace->lastInconclusiveSearchAt, now));
}

bool NoticePolicy::isRefreshDue(const SessionTrace* trace, Date now) {
  return !trace || !isWithin(refreshInterval, trace->lastSeen, now);
}

bool NoticePolicy::seenLongAgoOrElsewhere(const SessionTrace* trace,
                                          const std::optional<std::string>& workingFolder, Date now) {
  // `isRefreshDue` has to come first: it is true for a null trace, so the folder is not read
  // through null.
  return isRefreshDue(trace, now) || trace->workingFolder != workingFolder;
}

const SessionTrace* NoticePolicy::latestOtherSession(const std::vector<SessionTrace>& traces,
                                                     std::string_view sessionID,
                                                     std::string_view workingFolder, Date now) {
  const SessionTrace* latest = nullptr;
  for (const SessionTrace& trace : traces) {
    if (trace.sessionID == sessionID || trace.workingFolder != workingFolder) continue;
    if (now - trace.lastSeen > otherSessionWindow) continue;
    // On equal times the earlier element stays. The result points into `traces` and is valid only
    // as long as that vector is unchanged.
    if (!latest || trace.lastSeen > latest->lastSeen) latest = &trace;
  }
  return latest;
}
