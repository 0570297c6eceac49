#pragma once

#include "TidewellUI/Wording/MacCheckBundleRow.h"
#include "views/View.h"

/// The button that chooses a whole list or, once all of it is chosen, nothing. Control+A presses it from
/// anywhere on the page, and then people hear what that did.
struct SelectAllButton {
  View button;
  MacCheckRowSelection selection = {};
  std::optional<std::string> allSelectedText = {};  ///< As in `SelectAllHead`.

  View body(ViewContext& context) const;
};
