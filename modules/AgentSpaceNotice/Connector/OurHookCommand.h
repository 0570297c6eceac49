#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "AgentSpaceNotice/Notice/AgentKind.h"

/// The shell command of our hook entries. It runs the notice tool, and quietly succeeds once the
/// tool is gone.
///
/// An entry in a settings file is ours exactly when its command reads back as one of these.
struct OurHookCommand {
  std::string toolPath;
  AgentKind agent;

  std::string text() const;
  /// The command that says exactly `text`, for a tool in whatever folder.
  static std::optional<OurHookCommand> parse(std::string_view text);

  /// Whether `path` ends in the notice tool's own name.
  static bool isToolPath(std::string_view path);

  bool operator==(const OurHookCommand&) const = default;
};
