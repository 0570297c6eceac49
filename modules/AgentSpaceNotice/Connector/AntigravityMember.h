#pragma once

#include <expected>
#include <span>

#include "AgentSpaceNotice/Connector/AgentHookConnectorError.h"
#include "AgentSpaceNotice/Connector/HookAddition.h"
#include "AgentSpaceNotice/Connector/HookChange.h"

/// The layout in which Antigravity keeps its hooks: every tool has one member of its own, and ours
/// holds nothing but our entries.
///
///     {"pebblo-notice": {"SessionStart": [{"type": "command", …}], …}, "another-tool": …}
namespace AntigravityMember {

inline constexpr std::string_view name = "pebblo-notice";

/// Replaces our member in its place, adds it at the end, or takes it out when there is nothing to
/// add. Once somebody has edited it by hand it is theirs, and the change fails with
/// `handEditedEntry`. Other members are not even looked at.
std::expected<HookChange, AgentHookConnectorError> change(OrderedJSON document,
                                                          std::span<const HookAddition> additions);

}  // namespace AntigravityMember
