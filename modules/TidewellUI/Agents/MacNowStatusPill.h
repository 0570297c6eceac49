#pragma once

#include "TidewellUI/Agents/MacNowScreenText.h"
#include "views/View.h"

/// How an agent is connected, in a word.
struct MacNowStatusPill {
  MacNowScreenText::StatusPill pill;

  View body(ViewContext& context) const;
};
