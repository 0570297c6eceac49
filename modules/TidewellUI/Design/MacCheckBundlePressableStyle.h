#pragma once

#include "views/Button.h"

/// For rows that are pressed as a whole: the label as it is, veiled under the pointer and dimmed while it's
/// held, with a line around it while it has the keyboard focus. Goes together with `withoutFocusRing()`.
struct MacCheckBundlePressableStyle {
  /// Of the line, which runs 4 points outside of the label. A larger one follows the label's own ground.
  double ringRadius = 6;

  View body(ViewContext& context, const ButtonLook& look) const;
  bool operator==(const MacCheckBundlePressableStyle&) const = default;
};
