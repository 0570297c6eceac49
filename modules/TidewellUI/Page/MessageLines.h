#pragma once

#include <optional>
#include <string>

#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// What came of the last work. A notice stands in the place of an error that is there as well.
struct MessageLines {
  std::optional<std::string> notice = {};
  std::optional<std::string> error = {};
  /// That the history lacks what was just done.
  std::optional<std::string> recordFailure = {};

  View body(ViewContext& context) const;
};

/// Has a message spoken when it comes up, since whoever has just pressed something is still there.
Modifier announced(std::optional<std::string> message);

/// Says that the history lacks what was just done.
std::string recordFailureNotice(const TidewellCopy& copy);
