#pragma once

#include "AgentSpaceNotice/Notice/AgentKind.h"
#include "foundation/Path.h"

/// The largest settings file, in bytes, that is read or written.
inline constexpr size_t maximumSettingsSize = 5'242'880;

/// Where an agent keeps the settings that our hook entries go into.
struct AgentHookTarget {
  AgentKind agent;
  Path configDirectory;
  /// The agent's shared settings file; for Grok a file of our own, one folder deeper.
  Path settingsFile;

  AgentHookTarget(AgentKind kind, const Path& home);

  bool operator==(const AgentHookTarget&) const = default;
};
