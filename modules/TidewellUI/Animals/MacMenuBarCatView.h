#pragma once

#include "TidewellUI/Animals/MacNowAnimal.h"
#include "views/Canvas.h"

/// The main animal at the top of the popover that the status item opens.
struct MacMenuBarCatView {
  MacNowAnimal animal;

  View body(ViewContext& context) const;

  /// Its shape for the status item itself, which tints it.
  static Image statusItemImage(MacNowAnimal animal);
};
