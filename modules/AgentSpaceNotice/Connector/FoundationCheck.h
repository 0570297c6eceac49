#pragma once

#include <optional>
#include <span>
#include <string>

#include "AgentSpaceNotice/Connector/HookAddition.h"

/// A second opinion on every planned change of a settings file.
///
/// It shares no code with the reader, the writer and the editors that made the change, and must
/// never do so: what both use, neither can catch.
namespace FoundationCheck {

/// Whether `newContents` hold each of `additions` exactly once, in its place, and no other entry of
/// ours, and apart from that say the same as `oldContents` (nothing when there was no file).
[[nodiscard]] bool verify(const std::optional<std::string>& oldContents, std::string_view newContents,
                          std::span<const HookAddition> additions, AgentKind agent);

}  // namespace FoundationCheck
