#pragma once

#include <optional>
#include <string>

#include "views/View.h"

/// What a row says: a title, perhaps a line below it, and a value at the end, or below where there is no
/// room.
struct RowText {
  std::string title;
  std::optional<std::string> detail = {};
  /// Mostly a `SizeText`.
  View value = {};

  View body(ViewContext& context) const;
};
