#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "AgentSpaceNotice/Connector/OrderedJSON.h"

/// An entry of ours as found in a settings file.
struct OurHookEntry {
  std::string event;  ///< As the file has it, known or not.
  std::optional<std::string> matcher = {};
  std::string command;

  bool operator==(const OurHookEntry&) const = default;
};

/// A settings document after our old entries were taken out and new ones put in.
struct HookChange {
  /// How many empty groups an event has gained, or lost when negative.
  struct EmptySlots {
    std::string event;
    std::int64_t change;

    bool operator==(const EmptySlots&) const = default;
  };

  OrderedJSON document;
  std::vector<OurHookEntry> removed = {};
  std::vector<EmptySlots> emptySlotChanges = {};
  /// A hook of somebody else's has moved up within its group.
  bool shiftsHooksWithinGroups = false;
};
