#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "AgentSpaceNotice/Hook/HookInvocation.h"
#include "AgentSpaceNotice/Notice/NoticeStorage.h"

/// What one run of the hook knows about its session, and how it records what it does.
struct HookSession {
  HookInvocation invocation;
  NoticeStorage storage;
  /// Those of all sessions, as read before the run took any lock.
  std::vector<SessionTrace> traces;
  std::optional<std::int32_t> agentProcessID = {};
  /// The time of the run: whatever it records has this date.
  Date now;

  /// The session's own trace among these, or null.
  const SessionTrace* traceIn(const std::vector<SessionTrace>& all) const;
  const SessionTrace* trace() const { return traceIn(traces); }

  /// The folder that the session works in: the project that the agent names, else what was recorded, else the
  /// working folder. A subagent may have a working folder of its own, so that says nothing.
  std::optional<Path> sessionRoot() const;

  /// The session's root leads elsewhere than when it was recorded: somebody has replaced a link. Nothing
  /// there may be searched.
  bool sessionRootMoved() const;

  /// Changes the state file, under its lock and on what it holds by then. True when it was written.
  bool updateState(
      const std::function<void(std::vector<SessionTrace>&, std::vector<NoticeRecord>&)>& step) const;

  using Change = std::function<void(SessionTrace&)>;
  /// For a step of `updateState`: brings the session's trace up to date, or makes one, and lets `change` add
  /// to it.
  void touchTrace(std::vector<SessionTrace>& all, const Change& change) const;
  /// Shows that the session is alive, with an update of its own. Does nothing while the last one is recent.
  void refreshTrace(const Change& change = [](SessionTrace&) {}) const;

  /// A new entry of the history, about this session.
  NoticeRecord record(NoticeRecord::Kind kind) const;
};
