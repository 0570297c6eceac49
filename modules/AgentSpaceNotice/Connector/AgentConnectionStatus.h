#pragma once

/// How an agent's settings file stands to the notice tool.
enum class AgentConnectionStatus {
  notInstalled,  ///< The agent has no configuration folder.
  notConnected,  ///< No entry of ours.
  connected,
  broken,      ///< Entries of ours that don't work, or not all of them.
  unreadable,  ///< The settings file can't be read or understood.
};
