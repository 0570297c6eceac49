#pragma once

#include "TidewellUI/Agents/MacNowCardAgentControls.h"
#include "TidewellUI/Agents/MacNowSceneText.h"
#include "views/View.h"

/// The card of an agent, or that of what belongs to none.
struct MacNowShelfCard {
  MacNowScreenText::Shelf shelf;
  std::optional<MacNowSceneText> scene = {};  ///< Of the agent's animal.
  MacNowCardAgentControls controls;
  std::function<void(const Path&)> onReveal;
  std::function<void(AgentKind, MacNowAnimal)> chooseAnimal;
  /// What is open when the card comes up.
  struct Folds {
    bool isExpanded = false;        ///< The list of piles.
    bool isShowingNotices = false;  ///< That of earlier notices.
  };
  Folds initialFolds = {};

  View body(ViewContext& context) const;

 private:
  View head(const Binding<bool>& isShowingTapLine, ViewContext& context) const;
  View notices(const Binding<bool>& isShowing, ViewContext& context) const;
  View controlRow(const Binding<bool>& isExpanded) const;
  View piles() const;
};
