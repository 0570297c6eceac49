#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "AgentSpaceNotice/Notice/AgentKind.h"
#include "AgentSpaceNotice/Notice/SubagentNoteMark.h"
#include "foundation/Record.h"

/// What the notice tool remembers of one agent session between its runs. Agent and session identifier
/// together say which session it is.
///
/// Paths are the paths themselves, not URLs.
struct SessionTrace {
  AgentKind agent = {};
  std::string sessionID;
  /// The folder the session works in, as the agent names it, and the place that it led to then.
  std::optional<std::string> sessionRoot = {};
  std::optional<std::string> sessionRootRealPath = {};
  /// The folder that the latest look at the disk space was about.
  std::optional<std::string> workingFolder = {};
  Date lastSeen;

  /// The latest notice about disk space.
  std::optional<SpaceLevel> lastNotifiedLevel = {};
  std::optional<Date> lastNotifiedAt = {};
  std::optional<std::int64_t> lastNotifiedFreeBytes = {};
  /// The latest searches for leftovers: one that found nothing, and one that didn't finish.
  std::optional<Date> lastEmptySearchAt = {};
  std::optional<Date> lastInconclusiveSearchAt = {};

  std::optional<std::int32_t> agentProcessID = {};
  /// The latest notice about memory, and when the pressure was seen normal after it.
  std::optional<MemoryPressureLevel> lastMemoryNotifiedLevel = {};
  std::optional<Date> lastMemoryNotifiedAt = {};
  std::optional<bool> lastMemoryNoticeWasListed = {};
  std::optional<Date> lastMemoryNormalSeenAt = {};

  std::optional<std::vector<SubagentNoteMark>> subagentNotes = {};

  static constexpr auto fields() {
    using T = SessionTrace;
    return recordFields(
        field("agent", &T::agent), field("sessionID", &T::sessionID), field("sessionRoot", &T::sessionRoot),
        field("sessionRootRealPath", &T::sessionRootRealPath), field("workingFolder", &T::workingFolder),
        field("lastSeen", &T::lastSeen), field("lastNotifiedLevel", &T::lastNotifiedLevel),
        field("lastNotifiedAt", &T::lastNotifiedAt),
        field("lastNotifiedFreeBytes", &T::lastNotifiedFreeBytes),
        field("lastEmptySearchAt", &T::lastEmptySearchAt),
        field("lastInconclusiveSearchAt", &T::lastInconclusiveSearchAt),
        field("agentProcessID", &T::agentProcessID),
        field("lastMemoryNotifiedLevel", &T::lastMemoryNotifiedLevel),
        field("lastMemoryNotifiedAt", &T::lastMemoryNotifiedAt),
        field("lastMemoryNoticeWasListed", &T::lastMemoryNoticeWasListed),
        field("lastMemoryNormalSeenAt", &T::lastMemoryNormalSeenAt),
        field("subagentNotes", &T::subagentNotes));
  }
  bool operator==(const SessionTrace&) const = default;
};
