#include "AgentSpaceNotice/Hook/SpaceNotice.h"

#include <algorithm>

#include "AgentSpaceNotice/Notice/NoticeMessage.h"
#include "AgentSpaceNotice/Notice/NoticePolicy.h"
#include "foundation/Numbers.h"

namespace {

// Seconds.
constexpr double searchTime = 2;
constexpr double readFailureInterval = 3600;

/// What was searched for something to remove, and what was found.
struct Findings {
  /// The folder that was searched for leftovers, if any was.
  std::optional<Path> workingFolder = {};
  LeftoverSearch leftovers = {};
  SessionTempSearch scratchpad = {};

  bool isEmpty() const {
    return leftovers.candidates.empty() && !leftovers.holdsUnnamed && scratchpad.entries.empty();
  }
};

std::optional<std::string> text(const std::optional<Path>& path) {
  return path ? std::optional(path->bytes()) : std::nullopt;
}

/// The folder that may be searched for the session. Finding it can take calls of git.
std::optional<Path> searchableFolder(const NoticeTool& tool, const HookSession& session) {
  const auto root = session.sessionRoot();
  if (!root || session.sessionRootMoved()) return std::nullopt;
  return tool.finder.searchRoot(*root, session.invocation.cwd);
}

Findings search(const NoticeTool& tool, const HookSession& session, const FreeSpaceReading& reading) {
  const HookInvocation& call = session.invocation;
  const Date deadline = session.now + searchTime;
  Findings found;
  if (reading.isLocalVolume.value_or(false)) found.workingFolder = searchableFolder(tool, session);
  if (found.workingFolder) found.leftovers = tool.finder.search(*found.workingFolder, deadline);
  if (tool.sessionTemp && call.agent == AgentKind::claudeCode)
    found.scratchpad = tool.sessionTemp->search(call.sessionID, call.cwd, deadline);
  return found;
}

/// Once an hour is enough to show that the disk can't be read.
void recordReadFailure(const HookSession& session) {
  session.updateState([&](auto&, std::vector<NoticeRecord>& records) {
    const bool isKnown = std::ranges::any_of(records, [&](const NoticeRecord& record) {
      return record.kind == NoticeRecord::Kind::readFailed && record.agent == session.invocation.agent
             && record.sessionID == session.invocation.sessionID
             && session.now - record.date < readFailureInterval;
    });
    if (isKnown) return;
    NoticeRecord record = session.record(NoticeRecord::Kind::readFailed);
    if (const SessionTrace* trace = session.trace()) record.workingFolder = trace->workingFolder;
    records.push_back(std::move(record));
  });
}

void recordVainSearch(const HookSession& session, const Findings& found) {
  session.updateState([&](std::vector<SessionTrace>& traces, auto&) {
    session.touchTrace(traces, [&](SessionTrace& trace) {
      trace.workingFolder = text(found.workingFolder);
      (found.leftovers.isComplete ? trace.lastEmptySearchAt : trace.lastInconclusiveSearchAt) = session.now;
    });
  });
}

NoticeRecord noticeRecord(const HookSession& session, SpaceLevel level, const FreeSpaceReading& reading,
                          const Findings& found) {
  NoticeRecord record = session.record(NoticeRecord::Kind::notified);
  record.workingFolder = text(found.workingFolder);
  record.level = level;
  record.freeBytes = reading.freeBytes();
  const auto& candidates = found.leftovers.candidates;
  if (!candidates.empty()) record.candidateBytes = saturatingTotal(candidates, &LeftoverCandidate::bytes);
  record.candidateBytesIsLowerBound = std::ranges::any_of(candidates, &LeftoverCandidate::isLowerBound);
  return record;
}

/// False when the notice is not to be given: it can't be recorded, or another run of the session was faster.
bool recordNotice(const HookSession& session, SpaceLevel level, const FreeSpaceReading& reading,
                  const Findings& found) {
  bool isDue = false;
  const bool isWritten = session.updateState([&](auto& traces, auto& records) {
    const NoticeNeed need =
        NoticePolicy::need(level, reading.freeBytes(), session.traceIn(traces), session.now);
    isDue = need == NoticeNeed::notify || (need == NoticeNeed::notifyIfCandidates && !found.isEmpty());
    if (!isDue) return;
    session.touchTrace(traces, [&](SessionTrace& trace) {
      trace.workingFolder = text(found.workingFolder);
      trace.lastNotifiedLevel = level;
      trace.lastNotifiedAt = session.now;
      trace.lastNotifiedFreeBytes = reading.freeBytes();
    });
    records.push_back(noticeRecord(session, level, reading, found));
  });
  return isWritten && isDue;
}

/// When another session last used the folder that was searched.
std::optional<Date> otherSessionLastSeen(const HookSession& session, const Findings& found) {
  if (!found.workingFolder) return std::nullopt;
  const SessionTrace* other = NoticePolicy::latestOtherSession(session.traces, session.invocation.sessionID,
                                                               found.workingFolder->bytes(), session.now);
  return other ? std::optional(other->lastSeen) : std::nullopt;
}

}  // namespace

std::optional<std::string> SpaceNotice::prepare(const NoticeTool& tool, const HookSession& session,
                                                const NoticeConfig& config) {
  if (!config.isEnabled) {
    session.refreshTrace();
    return std::nullopt;
  }
  const FreeSpaceReading reading = tool.freeSpace(session.invocation.cwd);
  const auto level = spaceLevel(reading, config.thresholds);
  if (!level) {
    recordReadFailure(session);
    return std::nullopt;
  }

  const NoticeNeed need = NoticePolicy::need(*level, reading.freeBytes(), session.trace(), session.now);
  if (need == NoticeNeed::none) {
    if (!NoticePolicy::isRefreshDue(session.trace(), session.now)) return std::nullopt;
    const auto folder = searchableFolder(tool, session);
    session.refreshTrace([&](SessionTrace& trace) { trace.workingFolder = text(folder); });
    return std::nullopt;
  }
  const bool needsFindings = need == NoticeNeed::notifyIfCandidates;
  if (needsFindings && !NoticePolicy::maySearch(session.trace(), session.now)) {
    session.refreshTrace();
    return std::nullopt;
  }
  // What can't be recorded isn't said.
  if (!session.storage.hasRoom()) return std::nullopt;
  const Findings found = search(tool, session, reading);
  if (needsFindings && found.isEmpty()) {
    recordVainSearch(session, found);
    return std::nullopt;
  }
  if (!recordNotice(session, *level, reading, found)) return std::nullopt;
  return NoticeMessage::text({.level = *level,
                              .thresholds = config.thresholds,
                              .reading = reading,
                              .workingFolder = found.workingFolder,
                              .leftovers = found.leftovers,
                              .otherSessionLastSeen = otherSessionLastSeen(session, found),
                              .minimumCandidateBytes = tool.finder.minimumBytes,
                              .sessionTemp = found.scratchpad,
                              .now = session.now});
}

std::string SpaceNotice::status(const NoticeTool& tool, const Path& workingFolder) {
  const Date now = tool.now();
  const NoticeThresholds thresholds = tool.storage.loadConfig().thresholds;
  const FreeSpaceReading reading = tool.freeSpace(workingFolder);
  const auto level = spaceLevel(reading, thresholds);
  if (!level)
    return "[Pebblo] Free space on this volume could not be read, so this tool does not know whether disk "
           "space is low.";
  if (*level == SpaceLevel::roomy)
    return "[Pebblo] Disk space is fine. Nothing needs to be removed.\n"
           + NoticeMessage::volumeLine(*level, thresholds, reading);

  Findings found;
  if (reading.isLocalVolume.value_or(false))
    found.workingFolder = tool.finder.searchRoot(workingFolder, workingFolder);
  if (found.workingFolder) found.leftovers = tool.finder.search(*found.workingFolder, now + searchTime);
  return NoticeMessage::text({.level = *level,
                              .thresholds = thresholds,
                              .reading = reading,
                              .workingFolder = found.workingFolder,
                              .leftovers = found.leftovers,
                              .minimumCandidateBytes = tool.finder.minimumBytes,
                              .now = now});
}
