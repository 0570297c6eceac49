#include "AgentSpaceNotice/Hook/SpaceNotice.h"

#include <algorithm>

#include "AgentSpaceNotice/Notice/NoticeMessage.h"
#include "AgentSpaceNotice/Notice/NoticePolicy.h"
#include "foundation/Numbers.h"

namespace {

// Seconds.
constexpr double searchTime = 2;
constexpr double readFailureInterval = 3600;

/// A folder that was searched for leftovers, if any was.
struct LeftoverSurvey {
  std::optional<Path> workingFolder = {};
  LeftoverSearch search = {};

  std::optional<std::string> folderPath() const {
    return workingFolder ? std::optional(workingFolder->bytes()) : std::nullopt;
  }
};

LeftoverSurvey survey(const LeftoverFinder& finder, const std::optional<Path>& folder, Date deadline) {
  if (!folder) return {};
  return {folder, finder.search(*folder, deadline)};
}

/// The folder that may be searched for the session. Finding it can take a call of git.
std::optional<Path> searchableFolder(const NoticeTool& tool, const HookSession& session) {
  const auto root = session.sessionRoot();
  if (!root || session.sessionRootMoved()) return std::nullopt;
  return tool.finder.searchRoot(*root, session.invocation.cwd);
}

SessionTempSearch searchScratchpad(const NoticeTool& tool, const HookSession& session, Date deadline) {
  const HookInvocation& call = session.invocation;
  if (!tool.sessionTemp || call.agent != AgentKind::claudeCode) return {};
  return tool.sessionTemp->search(call.sessionID, call.cwd, deadline);
}

/// Once an hour is enough to show that the disk can't be read.
void recordReadFailure(const HookSession& session) {
  session.updateState([&](auto&, std::vector<NoticeRecord>& records) {
    const bool isKnown = std::ranges::any_of(records, [&](const NoticeRecord& record) {
      return record.kind == NoticeRecord::Kind::readFailed && record.agent == session.invocation.agent &&
             record.sessionID == session.invocation.sessionID &&
             session.now - record.date < readFailureInterval;
    });
    if (isKnown) return;
    NoticeRecord record = session.record(NoticeRecord::Kind::readFailed);
    if (const SessionTrace* trace = session.trace()) record.workingFolder = trace->workingFolder;
    records.push_back(std::move(record));
  });
}

void recordVainSearch(const HookSession& session, const LeftoverSurvey& leftovers) {
  session.updateState([&](std::vector<SessionTrace>& traces, auto&) {
    session.touchTrace(traces, [&](SessionTrace& trace) {
      trace.workingFolder = leftovers.folderPath();
      (leftovers.search.isComplete ? trace.lastEmptySearchAt : trace.lastInconclusiveSearchAt) = session.now;
    });
  });
}

NoticeRecord noticeRecord(const HookSession& session, SpaceLevel level, std::optional<std::int64_t> freeBytes,
                          const LeftoverSurvey& leftovers) {
  NoticeRecord record = session.record(NoticeRecord::Kind::notified);
  record.workingFolder = leftovers.folderPath();
  record.level = level;
  record.freeBytes = freeBytes;
  for (const LeftoverCandidate& candidate : leftovers.search.candidates) {
    record.candidateBytes = saturatingSum(record.candidateBytes.value_or(0), candidate.bytes);
    record.candidateBytesIsLowerBound |= candidate.isLowerBound;
  }
  return record;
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
  const auto needFor = [&](const SessionTrace* trace) {
    return NoticePolicy::need(*level, reading.freeBytes(), trace, session.now);
  };
  const NoticeNeed need = needFor(session.trace());
  if (need == NoticeNeed::none) {
    if (NoticePolicy::isRefreshDue(session.trace(), session.now)) {
      const LeftoverSurvey unsearched = {searchableFolder(tool, session)};
      session.refreshTrace([&](SessionTrace& trace) { trace.workingFolder = unsearched.folderPath(); });
    }
    return std::nullopt;
  }
  if (need == NoticeNeed::notifyIfCandidates && !NoticePolicy::maySearch(session.trace(), session.now)) {
    session.refreshTrace();
    return std::nullopt;
  }

  const Date deadline = session.now + searchTime;
  const bool isLocal = reading.isLocalVolume.value_or(false);
  const LeftoverSurvey leftovers =
      survey(tool.finder, isLocal ? searchableFolder(tool, session) : std::nullopt, deadline);
  const SessionTempSearch scratchpad = searchScratchpad(tool, session, deadline);
  const bool isVain = leftovers.search.candidates.empty() && scratchpad.entries.empty();
  if (need == NoticeNeed::notifyIfCandidates && isVain) {
    recordVainSearch(session, leftovers);
    return std::nullopt;
  }

  const SessionTrace* other = nullptr;
  if (const auto folder = leftovers.folderPath())
    other =
        NoticePolicy::latestOtherSession(session.traces, session.invocation.sessionID, *folder, session.now);
  std::string text =
      NoticeMessage::text({.level = *level,
                           .thresholds = config.thresholds,
                           .reading = reading,
                           .workingFolder = leftovers.workingFolder,
                           .leftovers = leftovers.search,
                           .otherSessionLastSeen = other ? std::optional(other->lastSeen) : std::nullopt,
                           .minimumCandidateBytes = tool.finder.minimumBytes,
                           .sessionTemp = scratchpad,
                           .now = session.now});

  bool isDue = false;
  const bool isRecorded = session.updateState([&](auto& traces, auto& records) {
    // Another run of the same session may have been faster.
    const NoticeNeed currentNeed = needFor(session.traceIn(traces));
    isDue = currentNeed == NoticeNeed::notify || (currentNeed == NoticeNeed::notifyIfCandidates && !isVain);
    if (!isDue) return;
    session.touchTrace(traces, [&](SessionTrace& trace) {
      trace.workingFolder = leftovers.folderPath();
      trace.lastNotifiedLevel = *level;
      trace.lastNotifiedAt = session.now;
      trace.lastNotifiedFreeBytes = reading.freeBytes();
    });
    records.push_back(noticeRecord(session, *level, reading.freeBytes(), leftovers));
  });
  if (!isRecorded || !isDue) return std::nullopt;
  return text;
}

std::string SpaceNotice::status(const NoticeTool& tool, const Path& workingFolder) {
  const Date now = tool.now();
  const NoticeThresholds thresholds = tool.storage.loadConfig().thresholds;
  const FreeSpaceReading reading = tool.freeSpace(workingFolder);
  const auto level = spaceLevel(reading, thresholds);
  if (!level)
    return "[Pebblo] Free space on this volume could not be read, so this tool does not know whether disk "
           "space is "
           "low.";
  if (*level == SpaceLevel::roomy)
    return "[Pebblo] Disk space is fine. Nothing needs to be removed.\n" +
           NoticeMessage::volumeLine(*level, thresholds, reading);

  const bool isLocal = reading.isLocalVolume.value_or(false);
  const LeftoverSurvey leftovers =
      survey(tool.finder, isLocal ? tool.finder.searchRoot(workingFolder, workingFolder) : std::nullopt,
             now + searchTime);
  return NoticeMessage::text({.level = *level,
                              .thresholds = thresholds,
                              .reading = reading,
                              .workingFolder = leftovers.workingFolder,
                              .leftovers = leftovers.search,
                              .minimumCandidateBytes = tool.finder.minimumBytes,
                              .now = now});
}
