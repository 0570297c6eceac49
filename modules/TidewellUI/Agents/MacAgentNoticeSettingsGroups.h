#pragma once

#include "TidewellUI/Agents/MacNowCardAgentControls.h"
#include "TidewellUI/Page/MacSettingsInfoKey.h"
#include "views/View.h"

/// What agents are told and from when on, and how to tell those that can't be connected.
struct MacAgentNoticeSettingsGroups {
  MacNowCardAgentControls controls;

  View body(ViewContext& context) const;
};
