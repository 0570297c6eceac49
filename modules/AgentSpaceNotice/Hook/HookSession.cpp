/*
 * Looks up and updates one session within the state that all sessions share. Questions about the
 * session are answered from `traces`, the earlier snapshot, without a lock. Changes go through
 * updateState, whose step gets the current lists; touchTrace works on those and replaces the
 * session's entry. The two can differ when other runs have written in between.
 */
#include "AgentSpaceNotice/Hook/HookSession.h"

#include <algorithm>

#include "AgentSpaceNotice/Notice/NoticePolicy.h"
#include "foundation/Files.h"

namespace {

/// Seconds that an agent may wait because other sessions write their state.
constexpr double lockTimeout = 0.2;

std::optional<std::string> realPath(const std::string& folder) {
  const auto real = files::realPath(Path(folder));
  return real ? std::optional(real->bytes()) : std::nullopt;
}

}  // namespace

const SessionTrace* HookSession::traceIn(const std::vector<SessionTrace>& all) const {
  const auto found = std::ranges::find_if(all, [this](const SessionTrace& trace) {
    return trace.agent == invocation.agent && trace.sessionID == invocation.sessionID;
  });
  return found == all.end() ? nullptr : &*found;
}

std::optional<Path> HookSession::sessionRoot() const {
  if (invocation.projectDirectory) return invocation.projectDirectory;
  if (const SessionTrace* known = trace(); known && known->sessionRoot) return Path(*known->sessionRoot);
  if (invocation.isSubagentCall) return std::nullopt;
  return invocation.cwd;
}

bool HookSession::sessionRootMoved() const {
  const SessionTrace* known = trace();
  if (!known || !known->sessionRoot || !known->sessionRootRealPath) return false;
  // A root under a new name is no moved link, so only the recorded name is resolved again. A
  // folder that no longer resolves counts as moved, since nothing differs from the recorded path.
  return sessionRoot() == Path(*known->sessionRoot)
         && realPath(*known->sessionRoot) != known->sessionRootRealPath;
}

bool HookSession::updateState(
    const std::function<void(std::vector<SessionTrace>&, std::vector<NoticeRecord>&)>& step) const {
  return storage.updateState(now, lockTimeout, step);
}

void HookSession::touchTrace(std::vector<SessionTrace>& all, const Change& change) const {
  const SessionTrace* known = traceIn(all);
  // A copy, because erase_if below invalidates `known`.
  SessionTrace trace =
      known ? *known : SessionTrace{.agent = invocation.agent, .sessionID = invocation.sessionID};
  trace.lastSeen = now;
  if (agentProcessID) trace.agentProcessID = agentProcessID;
  // A project folder replaces the recorded root, while any other root only fills a gap: with "/a"
  // recorded, a later working folder "/a/b" changes nothing. The test looks at `trace` since
  // sessionRoot reads the snapshot, and another run may have recorded a root since.
  if (const auto root = sessionRoot(); root && (invocation.projectDirectory || !trace.sessionRoot)) {
    // Under the same name the recorded place stays: that is how a replaced link shows.
    if (trace.sessionRoot != root->bytes()) trace.sessionRootRealPath.reset();
    trace.sessionRoot = root->bytes();
  }
  // Also tries again when an earlier run could not resolve the root.
  if (trace.sessionRoot && !trace.sessionRootRealPath)
    trace.sessionRootRealPath = realPath(*trace.sessionRoot);
  // Runs last, so that `change` sees the updated trace and has the final say.
  change(trace);

  std::erase_if(all, [&](const SessionTrace& other) {
    return other.agent == trace.agent && other.sessionID == trace.sessionID;
  });
  all.push_back(std::move(trace));
}

void HookSession::refreshTrace(const Change& change) const {
  // Judged on the snapshot, so a recent trace costs no lock.
  if (!NoticePolicy::isRefreshDue(trace(), now)) return;
  updateState([&](auto& all, auto&) { touchTrace(all, change); });
}

NoticeRecord HookSession::record(NoticeRecord::Kind kind) const {
  return {.id = Uuid::random(),
          .date = now,
          .kind = kind,
          .agent = invocation.agent,
          .sessionID = invocation.sessionID};
}
