#pragma once

#include <functional>
#include <string>

#include "TidewellUI/Design/TidewellSymbol.h"

/// One category in the sidebar of the settings.
struct MacSettingsCategoryRow {
  TidewellSymbol symbolName;
  std::string title;
  bool isSelected = false;
  std::function<void()> action;

  View body(ViewContext& context) const;
};
