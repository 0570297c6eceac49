#pragma once

#include <optional>
#include <string>
#include <vector>

#include "TidewellUI/Wording/TidewellCopy.h"

struct MacTrashPurgeOutcome;

/// What people read about a deletion from the Trash: a line for each thing there is to say, in this order.
struct MacTrashResultLines {
  std::optional<std::string> stopped = {};
  std::optional<std::string> deleted = {};
  std::optional<std::string> freeSpace = {};
  std::optional<std::string> spaceLimit = {};
  std::optional<std::string> leftAlone = {};
  std::optional<std::string> failed = {};
  std::vector<std::string> failedItems = {};  ///< The first of them, each with its reason.
  std::optional<std::string> movedDuringRemoval = {};
  std::optional<std::string> stoppedPartial = {};
  std::optional<std::string> auditNotWritten = {};

  static MacTrashResultLines of(const MacTrashPurgeOutcome& outcome, TidewellCopy copy);

  std::vector<std::string> lines() const;

  bool operator==(const MacTrashResultLines&) const = default;
};
