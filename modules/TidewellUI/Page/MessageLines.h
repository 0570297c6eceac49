#pragma once

#include <optional>
#include <string>

#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// What came of the last work. Shows nothing without lines.
struct MessageLines {
  std::vector<std::string> lines;

  View body(ViewContext& context) const;
};

/// Has a message spoken when it comes up, since whoever has just pressed something is still there.
Modifier announced(std::optional<std::string> message);
