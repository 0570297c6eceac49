#pragma once

#include "views/View.h"

/// The ring of one choice among several. It makes the button around it a radio button, as
/// `TidewellCheckboxMark` makes it a check box.
struct TidewellRadioMark {
  bool isOn = false;
  bool isEnabled = true;

  View body(ViewContext& context) const;
};
