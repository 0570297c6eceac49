#pragma once

#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Design/TidewellTheme.h"
#include "TidewellUI/Language/AppLanguage.h"

/// What the user chose for all windows.
struct TidewellLook {
  TidewellAppearanceMode appearanceMode = TidewellAppearanceMode::system;
  TidewellTextScale textScale = TidewellTextScale::large;
  AppLanguage language = AppLanguage::english;
};

/// The look as it stands in the settings. The view is built anew whenever it changes.
TidewellLook storedLook(ViewContext& context);

/// For the root of a window: its views, and the panels that come up over it, follow the look.
Modifier tidewellLook(TidewellLook look);
