#pragma once

#include <functional>

#include "TidewellUI/Dashboard/MacCleanerDashboardDependencies.h"
#include "foundation/Observable.h"

/// Says aloud that a scan has ended, what came of the latest work, and each message of the models: who uses a
/// screen reader may be anywhere on the page, or on another one.
class MacSpokenNews {
 public:
  explicit MacSpokenNews(const MacCleanerDashboardDependencies& models);

 private:
  void follow(const ManualCleanupModel& model, std::function<std::string(const TidewellCopy&)> scanEnded);

  std::vector<Observation> observations_;
};
