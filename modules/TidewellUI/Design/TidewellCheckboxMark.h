#pragma once

#include "views/View.h"

/// The box of something that can be chosen. It only draws: the control around it takes clicks and is
/// read out.
struct TidewellCheckboxMark {
  bool isOn = false;
  /// Some of what the box stands for is chosen, but not all.
  bool isMixed = false;
  bool isEnabled = true;

  View body(ViewContext& context) const;
};
