#pragma once

#include "TidewellUI/Agents/MacNowCardAgentControls.h"
#include "TidewellUI/Page/MacSettingsInfoKey.h"
#include "views/View.h"

/// What agents are told and from when on, and how to tell those that can't be connected.
struct MacAgentNoticeSettingsGroups {
  MacNowCardAgentControls controls;

  View body(ViewContext& context) const;

 private:
  using InfoMaker = std::function<MacSettingsInfo(MacSettingsInfoKey)>;
  View switches(const InfoMaker& info) const;
  View thresholds(const InfoMaker& info) const;
  View otherAgents() const;
};
