#pragma once

#include "TidewellUI/Agents/MacNowScreenText.h"
#include "views/View.h"

/// The head of a card: whose it is, how the agent is connected, and how much can be cleared. It's read out as
/// one.
struct MacNowShelfSummary {
  /// Where the card puts the button that chooses the agent's animal.
  static constexpr std::string_view animalChooserSlot = "MacNowAnimalChooserSlot";
  static double animalChooserSize(ViewContext& context);

  MacNowScreenText::Shelf shelf;
  /// What the animal says when it's pressed. It then stands in the place of the notice.
  std::optional<std::string> tapLine = {};
  bool isShowingTapLine = false;

  View body(ViewContext& context) const;

 private:
  View title(ViewContext& context) const;
  View notice(ViewContext& context) const;
};
