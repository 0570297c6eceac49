#pragma once

#include <optional>
#include <string>

#include "AgentSpaceNotice/Notice/SpaceLevel.h"
#include "AgentSpaceNotice/Probes/MemoryPressureLevel.h"
#include "foundation/Record.h"

/// What a subagent of a session has been told.
struct SubagentNoteMark {
  std::string agentID;
  std::optional<SpaceLevel> spaceLevel = {};
  std::optional<MemoryPressureLevel> memoryLevel = {};

  static constexpr auto fields() {
    return recordFields(field("agentID", &SubagentNoteMark::agentID),
                        field("spaceLevel", &SubagentNoteMark::spaceLevel),
                        field("memoryLevel", &SubagentNoteMark::memoryLevel));
  }
  bool operator==(const SubagentNoteMark&) const = default;
};
