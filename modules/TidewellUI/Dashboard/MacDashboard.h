#pragma once

#include "TidewellUI/Dashboard/MacFileReveals.h"
#include "TidewellUI/Dashboard/MacOnboardingCovers.h"
#include "TidewellUI/Dashboard/MacRecordsExports.h"
#include "TidewellUI/Dashboard/MacTrashMoves.h"
#include "TidewellUI/Dashboard/MacTrashPurges.h"

/// What the pages of the dashboard are wired to: the models, what the window remembers, and the units that
/// change both. It goes on while the window is hidden.
struct MacDashboard {
  explicit MacDashboard(MacCleanerDashboardDependencies dependencies)
      : models(std::move(dependencies)),
        state(std::make_shared<MacDashboardState>(DiskCapacitySnapshot::read())),
        checkFlow(std::make_shared<MacCheckFlow>(models, state)),
        moves(models, state),
        purges(models, state, checkFlow),
        reveals(state),
        exports(models, state),
        covers([] { return OnboardingCoverOccasions(); }) {
    covers.open(*models.coordinator->selectedSection);
    openedSection_ = models.coordinator->selectedSection.observe(
        [this](MacDashboardSection, MacDashboardSection now) { covers.open(now); });
  }

  /// The result of the check as it stands, sorted. Worked out once for each report.
  std::shared_ptr<const MacCheckFindings> findings();

  const MacCleanerDashboardDependencies models;
  const std::shared_ptr<MacDashboardState> state;
  const std::shared_ptr<MacCheckFlow> checkFlow;
  MacTrashMoves moves;
  MacTrashPurges purges;
  MacFileReveals reveals;
  MacRecordsExports exports;
  MacOnboardingCovers covers;

 private:
  Observation openedSection_;
  std::shared_ptr<const MacCheckFindings> findings_;
  std::shared_ptr<const MacStorageInsightReport> insightsOfFindings_;
  MacAppCacheLookState lookOfFindings_ = {};
};
