#pragma once

#include <optional>
#include <string>

#include "AgentSpaceNotice/Connector/OrderedJSON.h"
#include "AgentSpaceNotice/Hook/HookRegistration.h"

/// A hook entry of ours that is to stand in a settings file.
struct HookAddition {
  HookRegistration registration;
  std::string command;
  std::optional<std::string> statusMessage = {};

  std::string_view eventName() const { return rawValue(registration.event); }
  /// The entry as all four agents read it.
  OrderedJSON entry() const;

  bool operator==(const HookAddition&) const = default;
};
