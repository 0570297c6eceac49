#pragma once

#include <set>

#include "TidewellUI/Agents/MacAgentNoticeSettingsModel.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/Binding.h"

/// What a page with controls of agents remembers.
struct MacAgentNoticeHostState {
  Uuid id = {};
  /// Whose button was pressed last. Nothing for that of the agents without a card.
  std::optional<AgentKind> lastSource = {};

  bool operator==(const MacAgentNoticeHostState&) const = default;
};

/// What the controls of agents on a page share. The model must outlive the page, which watches it.
struct MacNowCardAgentControls {
  MacAgentNoticeSettingsModel* model;
  Binding<MacAgentNoticeHostState> host;
  std::set<AgentKind> cardAgents = {};  ///< With a card on the page.
  TidewellCopy copy;
};
