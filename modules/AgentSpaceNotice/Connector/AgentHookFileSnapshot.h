#pragma once

#include <cstdint>
#include <expected>
#include <optional>
#include <string>

#include "AgentSpaceNotice/Connector/AgentHookConnectorError.h"
#include "AgentSpaceNotice/Connector/AgentHookTarget.h"

/// An agent's settings file at one moment, all that counts for changing it later.
struct AgentHookFileSnapshot {
  /// Where the file really lies, links followed, or where it is to be made.
  Path resolvedFile;
  std::optional<std::string> contents = {};  ///< Nothing when there is no file.
  std::optional<std::uint32_t> permissions = {};
  /// False for a file that we'd harm by replacing it: write-protected, under a second name, or
  /// somebody else's.
  bool isRewritable = true;

  /// Fails with `unparsable` whenever the file can't be read whole.
  static std::expected<AgentHookFileSnapshot, AgentHookConnectorError> of(const AgentHookTarget& target);

  bool operator==(const AgentHookFileSnapshot&) const = default;
};
