#pragma once

#include "TidewellUI/MenuBar/TidewellMenuBarStatusModel.h"
#include "views/Geometry.h"
#include "views/View.h"

/// The status icon's popover. While it's open, its figures are fresh.
struct TidewellMenuBarStatusView {
  static constexpr Size popoverContentSize = {340,
                                              364};  ///< No language needs to scroll at usual text sizes.

  TidewellMenuBarStatusModel* model;  ///< Outlives the popover.
  std::function<void()> onOpenDashboard;
  std::function<void()> onQuit;

  View body(ViewContext& context) const;
};
