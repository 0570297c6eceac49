#pragma once

#include "views/View.h"

/// The box of something that can be chosen. It takes no clicks: that is up to the button around it, which
/// this makes a check box for screen readers.
struct TidewellCheckboxMark {
  bool isOn = false;
  /// Some of what the box stands for is chosen, but not all.
  bool isMixed = false;
  bool isEnabled = true;

  View body(ViewContext& context) const;
};
