#pragma once

#include "TidewellUI/Animals/MacNowAnimal.h"
#include "TidewellUI/MenuBar/TidewellMenuBarStrings.h"
#include "views/View.h"

/// What the status icon's popover holds: the main animal on the card with the free space, how busy the
/// machine is, and the ways into the program and out of it.
struct TidewellMenuBarStatusContent {
  TidewellMenuBarStatusSnapshot snapshot;
  TidewellMenuBarStrings strings;
  MacNowAnimal mainAnimal;
  std::function<void()> onOpenDashboard;
  std::function<void()> onQuit;

  View body(ViewContext& context) const;
};
