#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "AgentSpaceNotice/Notice/SessionTrace.h"

enum class NoticeNeed {
  none,
  notify,
  notifyIfCandidates,  ///< Only together with something that could be removed.
};

/// Decides when a session hears of disk space: when it got worse since the last time; at the low level
/// also when a good while and a good part of the rest have passed. `trace` is the session's own, or null
/// when it was never seen.
namespace NoticePolicy {

/// `freeBytes` may be unknown.
NoticeNeed need(SpaceLevel level, std::optional<std::int64_t> freeBytes, const SessionTrace* trace, Date now);

/// No search of late has ended without a find or too early.
bool maySearch(const SessionTrace* trace, Date now);

/// The session's trace is worth writing again, if only to show that it is alive.
bool isRefreshDue(const SessionTrace* trace, Date now);
/// The same, or the session has moved to another working folder.
bool seenLongAgoOrElsewhere(const SessionTrace* trace, const std::optional<std::string>& workingFolder,
                            Date now);

/// The session of any agent, other than the one named, that was the last to use the folder within half an
/// hour. Null when there is none.
const SessionTrace* latestOtherSession(const std::vector<SessionTrace>& traces, std::string_view sessionID,
                                       std::string_view workingFolder, Date now);

}  // namespace NoticePolicy
