#pragma once

#include "views/Presentation.h"

class Window;

/// Shows a dialog that the code asks for, instead of one that a view holds. A press of any of its buttons
/// closes it and then runs the button's action.
class Alert {
 public:
  /// In front of what `window` shows; without a window, in one of its own that keeps the others from
  /// being used. `look` sets the colours and texts around it, as the window's content does for itself.
  static void show(Dialog dialog, Window* window, const Modifier& look);
};
