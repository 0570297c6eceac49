#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AgentSpaceNotice/Hook/HookEvent.h"
#include "AgentSpaceNotice/Notice/AgentKind.h"

/// A moment at which an agent is to run the notice tool.
struct HookRegistration {
  HookEvent event;
  /// The agent's tool-name filter for that moment.
  std::optional<std::string> matcher = {};

  bool operator==(const HookRegistration&) const = default;
};

namespace AgentAdapter {

/// When `agent` runs the notice tool: one hook entry each in its settings file, in this order.
std::vector<HookRegistration> registrations(AgentKind agent);

/// What the agent shows while such an entry runs, where it shows anything.
std::optional<std::string> statusMessage(AgentKind agent);

}  // namespace AgentAdapter
