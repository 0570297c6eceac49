#pragma once

#include <optional>
#include <string>

#include "views/View.h"

/// The title of a page, with one thing beside it or, where there is no room, below it.
struct PageHead {
  std::string title;
  /// A short text, such as the free space.
  std::optional<std::string> note = {};
  /// What can be done with the page as a whole.
  View control = {};
  double titleSize = 20;

  View body(ViewContext& context) const;
};
