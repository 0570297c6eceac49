#pragma once

#include <expected>
#include <span>

#include "AgentSpaceNotice/Connector/AgentHookConnectorError.h"
#include "AgentSpaceNotice/Connector/HookAddition.h"
#include "AgentSpaceNotice/Connector/HookChange.h"

/// The layout in which Claude Code, Codex and Grok keep their hooks, other tools' beside ours:
///
///     {"hooks": {"PostToolUse": [{"matcher": "Bash", "hooks": [{"type": "command", …}]}]}}
///
/// Each entry of ours stands in a group of its own.
namespace HooksTree {

/// Takes all our entries out of `document` and puts `additions` in; everything else stays as it is
/// and where it is. Codex remembers by position which hooks its user approved, so there an empty
/// group holds the place of one that was taken out, and is filled again first.
///
/// One odd shape anywhere in the tree refuses the whole change.
std::expected<HookChange, AgentHookConnectorError> change(OrderedJSON document,
                                                          std::span<const HookAddition> additions,
                                                          AgentKind agent);

/// The group that `addition` stands in.
OrderedJSON newGroup(const HookAddition& addition);

/// What holds the place of a group that was taken out.
OrderedJSON placeholderGroup();

}  // namespace HooksTree
