#pragma once

#include <optional>
#include <string>

#include "TidewellUI/Design/TidewellGlyph.h"

/// Fills a page that has nothing to list: why, and what can be done about it.
struct EmptyStateCard {
  TidewellGlyph glyph;
  std::string title;
  std::string message;
  View actions = {};

  View body(ViewContext& context) const;
};

/// Stands in the place of the rows of a list without any.
struct EmptyListNote {
  std::string title;
  std::optional<std::string> message = {};

  View body(ViewContext& context) const;
};
