#pragma once

#include "views/View.h"

/// The ring of one choice among several. It only draws, as `TidewellCheckboxMark` does.
struct TidewellRadioMark {
  bool isOn = false;
  bool isEnabled = true;

  View body(ViewContext& context) const;
};
