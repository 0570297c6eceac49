#pragma once

#include "CleanerCore/Insights/MacStorageInsightScanner.h"
#include "TidewellUI/Quitting/MacAutoCleanRunGuard.h"
#include "TidewellUI/Session/HomeAccessBookmark.h"
#include "foundation/LatestWork.h"
#include "foundation/Observable.h"

/// What an insight scan found out about the home folder, for all pages that show a piece of it.
///
/// One thing goes on at a time. A new scan takes the place of an earlier one; while files are moved or put
/// back, none begins.
class MacInsightsViewModel : public Observable, public std::enable_shared_from_this<MacInsightsViewModel> {
 public:
  enum class Phase { idle, scanning, ready, cleaning, restoring, finished };

  explicit MacInsightsViewModel(MacAutoCleanRunGuard runGuard);

  Published<Phase> phase{this, Phase::idle};
  Published<bool> lastScanWasCancelled{this};
  /// Never null. Whoever keeps it for a while keeps the pointer, which costs nothing.
  Published<std::shared_ptr<const MacStorageInsightReport>> report{this};
  Published<std::optional<std::string>> noticeMessage{this}, errorMessage{this};

  bool isBusy() const {
    return *phase == Phase::scanning || *phase == Phase::cleaning || *phase == Phase::restoring;
  }

  /// Looks through the home folder, or the one that `homeAccess` stands for.
  void startScan(std::optional<ResolvedHomeAccessBookmark> homeAccess);
  void cancelScan();
  void reset();

  /// Protects moves and restores from the program's end.
  const MacAutoCleanRunGuard runGuard;

 private:
  LatestWork scanning_;
};
