#pragma once

#include <functional>
#include <optional>
#include <string>

#include "TidewellUI/Page/MacCleanCard.h"
#include "TidewellUI/Wording/MacCleanStage.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// What all screens of a check have in common: the animals, the card below them, room for a list, and two
/// links. In a low window the animals make room for the list, and in a very low one all of it scrolls.
struct MacCleanColumn {
  MacCleanStage stage;
  MacCleanCard card;
  TidewellCopy copy;
  /// Stands below the card, and scrolls by itself when it's higher than the room that is left.
  View below = {};
  /// How much of it has to be in sight, if it's that high, before there is room for the animals. It grows
  /// with the text.
  double belowMinimumHeight = 200;
  /// Stands behind the title of the link to the Trash.
  std::optional<std::string> trashLinkNote = {};
  std::function<void()> onOpenTrash = {};
  std::function<void()> onOpenSystemData = {};

  View body(ViewContext& context) const;

 private:
  View form(ViewContext& context) const;
  View wholeForm(ViewContext& context) const;
  View stageAndCard() const;
  View links() const;
};
