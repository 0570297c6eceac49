#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AgentSpaceNotice/Connector/AgentHookDocumentEdit.h"
#include "AgentSpaceNotice/Connector/AgentHookTarget.h"

/// A change of an agent's settings file, whole and ready for its owner's consent. Making one writes
/// nothing.
struct AgentHookPlan : AgentHookDocumentEdit {
  enum class Action { connect, disconnect };

  AgentHookTarget target;
  Action action;
  /// The file itself where the settings file is a link.
  Path resolvedFile = {};
  /// What the file held when the plan was made; nothing when there was none.
  std::optional<std::string> originalContents = {};
  /// The copies that will be made or are kept: the one from before our first change, where that is known, and
  /// the one from before the latest.
  std::vector<Path> backupFiles = {};

  /// Whether carrying the plan out changes anything.
  bool writesFile() const;
  /// Whether `changedText` has lines that come as well as lines that go.
  bool hasAddedAndRemovedLines() const;

  bool operator==(const AgentHookPlan&) const = default;
};
