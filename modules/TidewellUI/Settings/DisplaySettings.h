#pragma once

#include "TidewellUI/MenuBar/MacMainAnimalBundleIcon.h"
#include "TidewellUI/Page/MacSettingsInfoKey.h"
#include "views/View.h"

// How all windows look and what they speak. Each choice is stored, and seen everywhere, at once.

struct LanguageRow {
  TidewellCopy copy;

  View body(ViewContext& context) const;
};

struct AppearanceRow {
  TidewellCopy copy;

  View body(ViewContext& context) const;
};

/// With a line in the chosen size below it.
struct TextSizeRow {
  TidewellCopy copy;

  View body(ViewContext& context) const;
};

struct MainAnimalRow {
  const MacMainAnimalBundleIconSync* iconSync;  ///< Null where the icon can't follow the animal.
  MacSettingsInfo info;

  View body(ViewContext& context) const;
};
