#pragma once

#include "TidewellUI/Agents/MacNowCardAgentControls.h"
#include "TidewellUI/Agents/MacNowScreenText.h"
#include "views/View.h"

/// Connects an agent, or ends that. The page is asked for the user's consent first.
struct MacAgentNoticeConnectionButton {
  MacNowCardAgentControls controls;
  AgentKind agent;
  MacNowScreenText::ConnectionControl control;

  View body(ViewContext& context) const;
};
