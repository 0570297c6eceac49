#pragma once

#include <string>

#include "views/View.h"

/// What an animal says. The bubble's tail points at whoever stands to its left.
struct MacCleanSpeechBubble {
  std::string text;

  View body(ViewContext& context) const;
};
