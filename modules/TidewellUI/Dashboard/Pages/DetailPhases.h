#pragma once

#include "TidewellUI/Dashboard/MacDashboard.h"
#include "views/View.h"

/// What a page of finds shows by what its model is at.
struct DetailPhases {
  View ready;                   ///< Before the first scan: leads to one.
  View scanning;                ///< While it goes on.
  std::function<View()> found;  ///< Once there is a report, and nothing goes on.
  std::function<void()> onStop;
  std::optional<Path> comparedFile = {};  ///< What a move reads, to be sure that a copy of it stays.
};

/// The page as it is now. While things are moved or put back, it says so, and they can be stopped.
View detailPage(const ManualCleanupModel& model, const DetailPhases& phases, const MacDashboard& dashboard,
                const TidewellCopy& copy);
