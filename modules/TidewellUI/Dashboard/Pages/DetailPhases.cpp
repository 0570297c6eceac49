#include "TidewellUI/Dashboard/Pages/DetailPhases.h"

#include "TidewellUI/Page/MacCheckBackButton.h"
#include "TidewellUI/Page/ProgressViews.h"
#include "TidewellUI/Page/ScanEmptyStates.h"
#include "TidewellUI/Session/HomeAccessBookmarkStore.h"
#include "TidewellUI/Session/MacAccessPolicy.h"
#include "TidewellUI/Session/ManualCleanupModel.h"
#include "TidewellUI/Session/OngoingFileWork.h"

View detailPage(const ManualCleanupModel& model, const DetailPhases& phases, const MacDashboard& dashboard,
                const TidewellCopy& copy) {
  using Phase = ManualCleanupModel::Phase;
  const auto withWayBack = [&](View page) {
    return belowBackButton(copy, dashboard.wayBack(), std::move(page));
  };
  const auto working = [&](const std::string& title, const std::optional<Path>& comparedFile) {
    auto note = model.runNote(copy);
    if (!note && comparedFile) note = comparingCopiesText(copy);
    return withWayBack(OperationProgressView{.title = title,
                                             .copy = copy,
                                             .onCancel = phases.onStop,
                                             .place = comparedFile,
                                             .note = std::move(note)});
  };
  const MacAccessPolicy access = {
      .supportsDirectDistributionScans = dashboard.models.isDeveloperID,
      .hasHomeAccessBookmark = dashboard.models.homeAccessBookmarkStore->isAuthorized()};
  switch (*model.phase) {
    case Phase::idle:
      if (access.canStartScan()) return withWayBack(phases.ready);
      return withWayBack(
          HomeFolderEmptyState{copy, [flow = dashboard.checkFlow] { flow->grantHomeFolderAccess(); },
                               dashboard.models.ongoingWork->obstacleText(FileWork::check, copy)});
    case Phase::scanning:
      return withWayBack(phases.scanning);
    case Phase::cleaning:
      return working(copy.movingToTrashText(), phases.comparedFile);
    case Phase::restoring:
      return working(copy.restoringFromTrashText(), std::nullopt);
    case Phase::ready:
    case Phase::finished:
      return phases.found();
  }
  return {};
}
