#pragma once

#include "TidewellUI/Animals/MacNowAnimal.h"
#include "views/Canvas.h"

/// The main animal at the top of the popover that the status item opens.
struct MacMenuBarCatView {
  MacNowAnimal animal;

  View body(ViewContext& context) const;

  /// For the status item itself. In its own colours it stands out on light and on dark bars.
  static Image statusItemImage(MacNowAnimal animal);
};
