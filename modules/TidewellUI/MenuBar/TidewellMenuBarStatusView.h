#pragma once

#include "TidewellUI/MenuBar/TidewellMenuBarStatusModel.h"
#include "views/Geometry.h"
#include "views/View.h"

/// The status icon's popover. While it's open, its figures are fresh.
struct TidewellMenuBarStatusView {
  static constexpr Size popoverContentSize = {300, 372};  ///< Nothing needs scrolling at usual text sizes.

  TidewellMenuBarStatusModel* model;  ///< Outlives the popover.
  std::function<void()> onOpenDashboard;
  std::function<void()> onQuit;

  View body(ViewContext& context) const;
};
