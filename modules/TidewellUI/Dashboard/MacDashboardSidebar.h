#pragma once

#include <optional>
#include <vector>

#include "TidewellUI/Session/DiskCapacitySnapshot.h"
#include "TidewellUI/Session/MacDashboardSection.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/Binding.h"
#include "views/View.h"

/// The sections of the dashboard, and how much of the disk is free.
struct MacDashboardSidebar {
  static constexpr double width = 200;

  /// A press on the selected one sets it again: that leads back from a page that covers it.
  Binding<MacDashboardSection> selectedSection;
  std::vector<MacDashboardSection> entries;
  std::optional<DiskCapacitySnapshot> disk = {};
  TidewellCopy copy;

  View body(ViewContext& context) const;
};
