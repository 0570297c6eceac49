#pragma once

/// Why an agent's settings file was not planned or not changed. Whatever the reason, it holds what
/// it held before.
enum class AgentHookConnectorError {
  notInstalled,           ///< The agent has no configuration folder.
  unparsable,             ///< The settings file can't be read, understood or rewritten.
  unexpectedShape,        ///< It is JSON, but its hooks aren't laid out as the agent's are.
  handEditedEntry,        ///< Somebody edited what we had added, so it is theirs now.
  unsafeToolPath,         ///< The tool's path can't stand in a shell command.
  unsuitableAppLocation,  ///< The app runs from a place that won't last.
  verificationFailed,     ///< A second reading found more changed than was asked for.
  changedSincePlanned,    ///< The file is no longer the one that the plan was made for.
  writeFailed,            ///< A copy, a folder or the file itself couldn't be written.
};
