#pragma once

#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Design/TidewellTheme.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// What the user chose for all windows.
struct TidewellLook {
  TidewellAppearanceMode appearanceMode = TidewellAppearanceMode::system;
  TidewellTextScale textScale = TidewellTextScale::large;
  AppLanguage language = AppLanguage::english;
};

/// The look as it stands in the settings. The view is built anew whenever it changes.
TidewellLook storedLook(ViewContext& context);

/// The words in the language that holds where a view stands, for small components that say something of their
/// own. Screens are given theirs.
TidewellCopy tidewellCopy(const ViewContext& context);

/// For the root of a window: its views, and the panels that come up over it, follow the look.
Modifier tidewellLook(TidewellLook look);
