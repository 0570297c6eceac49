#pragma once

#include <string>

/// What connecting or disconnecting makes of a settings file.
struct AgentHookDocumentEdit {
  std::string newContents;
  /// The lines that come and go, for people; empty when nothing changes.
  std::string changedText = {};
  /// The file isn't laid out as we write it, so that lines which aren't ours change as well.
  bool reformatsFile = false;
  /// Empty groups, which hold the places of Codex hooks, come or go.
  bool changesEmptySlots = false;
  /// Codex hooks of other tools move up within their group.
  bool shiftsHooksWithinGroups = false;

  bool operator==(const AgentHookDocumentEdit&) const = default;
};
