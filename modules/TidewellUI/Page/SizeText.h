#pragma once

#include <string>

#include "views/View.h"

/// A size at the end of a row: large when it's a number, small and grey when it's a word, such as
/// "Measuring…".
struct SizeText {
  std::string text;
  bool isNumber = true;

  View body(ViewContext& context) const;
};

/// The one value that a card is about. A word there is as large as a number.
struct TotalText {
  std::string text;
  bool isNumber = true;

  View body(ViewContext& context) const;
};
