#pragma once

#include "TidewellUI/Agents/MacNowCardAgentControls.h"
#include "TidewellUI/Agents/MacNowSceneText.h"
#include "views/View.h"

struct MacNowActions {
  std::function<void()> onStartCheck;
  std::function<void()> onOpenSettings;  ///< Those of the daily cleanup.
  std::function<void(const Path&)> onReveal;
  std::function<void()> onShowCheckResult = {};   ///< Only while there is one.
  std::optional<std::string> checkObstacle = {};  ///< Goes on, and no check can begin meanwhile.
};

/// The layout of the agents' page: a card for each agent, what they are told, and the way to a check.
struct MacNowPage {
  MacNowScreenText text;
  std::map<std::string, MacNowSceneText> scenes = {};  ///< By the identifiers of the cards.
  MacNowCardAgentControls controls;
  MacNowActions actions;
  std::function<void(AgentKind, MacNowAnimal)> chooseAnimal = {};
  /// The cards whose lists are open when the page comes up.
  std::set<std::string> initiallyExpandedShelfIDs = {}, initiallyExpandedNoticeShelfIDs = {};

  View body(ViewContext& context) const;

 private:
  View header(ViewContext& context) const;
  View card(const MacNowScreenText::Shelf& shelf) const;
};
