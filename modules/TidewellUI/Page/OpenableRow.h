#pragma once

#include <functional>
#include <optional>
#include <string>

#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Page/Cards.h"
#include "TidewellUI/Page/RowText.h"

/// A row on a card of its own that leads somewhere when it's pressed.
struct OpenableRow {
  std::optional<TidewellSymbol> symbol = {};
  RowText text;
  /// Without it the row leads nowhere and has no arrow. Its texts still stand in line with those of others.
  std::function<void()> action = {};
  RowCard card = {};
  /// What is read out in place of the text, and after it.
  std::optional<std::string> accessibilityLabel = {};
  std::optional<std::string> accessibilityValue = {};
  /// More for those who rest on the row, such as an exact time.
  std::optional<std::string> help = {};

  View body(ViewContext& context) const;
};
