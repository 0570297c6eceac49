#include "TidewellUI/Page/SelectAllButton.h"

#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/Views.h"

View SelectAllButton::body(ViewContext& context) const {
  const auto hasFocus = context.state(false);
  const auto tell = [hasFocus, all = allSelectedText, copy = tidewellCopy(context)](
                        MacCheckRowSelection, MacCheckRowSelection now) {
    // Where the focus is, people hear by themselves what changes.
    if (*hasFocus || now == MacCheckRowSelection::some) return;
    const bool isAll = now == MacCheckRowSelection::all;
    announce(isAll && all ? *all : copy.selectionStateText(false, isAll));
  };
  return button | shortcut(Shortcut::command('a')) | focused(hasFocus.binding()) | onChange(selection, tell);
}
