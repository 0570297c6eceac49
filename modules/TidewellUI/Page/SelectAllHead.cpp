#include "TidewellUI/Page/SelectAllHead.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Page/BesideOrBelow.h"
#include "TidewellUI/Page/SelectAllButton.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "views/Views.h"

View SelectAllHead::body(ViewContext& context) const {
  const TidewellCopy copy = tidewellCopy(context);
  const bool isAll = selection == MacCheckRowSelection::all;
  const std::string state = isAll && allSelectedText ? *allSelectedText : selectionText(selection, copy);
  const View toggle =
      button(isAll ? copy.clearSelectionTitle() : selectTitle.value_or(copy.selectAllTitle()), onToggle)
      | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet}) | disabled(!isEnabled)
      | accessibility({.label = accessibilityLabel, .value = state}) | alignedByWords();
  const View line = besideOrBelow(
      {.beside = 24, .below = 4},
      text(summary) | tidewellFont({12}) | foreground(TidewellDesign::palette(context).secondaryText),
      toggle);
  // Around both, since the other title of the button may have room where this one has none.
  return SelectAllButton{line, selection, allSelectedText};
}
