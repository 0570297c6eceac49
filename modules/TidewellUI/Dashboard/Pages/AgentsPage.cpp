#include "TidewellUI/Dashboard/Pages/AgentsPage.h"

#include "TidewellUI/Agents/MacAgentNoticeSettingsModel.h"
#include "TidewellUI/Agents/MacNowModel.h"
#include "TidewellUI/Agents/MacNowView.h"
#include "TidewellUI/AutoClean/MacAutoCleanSettingsModel.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/HomeAccessBookmarkStore.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "views/Views.h"

namespace {

/// Nothing while it has stopped, rather than something wrong.
std::optional<MacNowAutoCleanState> autoCleanState(const MacAutoCleanSettingsModel& autoClean) {
  if (autoClean.hasStopped()) return std::nullopt;
  return MacNowAutoCleanState{autoClean.config->isEnabled, autoClean.nextCheckDate()};
}

}  // namespace

View AgentsPage::body(ViewContext& context) const {
  const MacCleanerDashboardDependencies& models = dashboard->models;
  context.observe(*models.ongoingWork);
  context.observe(*models.cleanerViewModel);
  context.observe(*models.homeAccessBookmarkStore);
  context.observe(*dashboard->state);
  if (models.autoClean) context.observe(*models.autoClean);

  const auto showCheck = [dashboard = dashboard] { dashboard->open(MacDashboardSection::dashboard); };
  const bool hasResult = dashboard->checkFlow->checkPhase() == MacCheckPhase::result;
  return MacNowView{
      .model = models.now.get(),
      .agentNotice = models.agentNotice.get(),
      .snapshot = dashboard->state->knownDiskSnapshot(),
      .autoClean = models.autoClean ? autoCleanState(*models.autoClean) : std::nullopt,
      .lastCheckDate = dashboard->lastActivityDate(),
      .notice = wordsOf(*models.homeAccessBookmarkStore->lastErrorMessage, copy),
      .actions = {.onStartCheck =
                      [=, flow = dashboard->checkFlow] {
                        showCheck();
                        flow->beginStorageCheck();
                      },
                  .onOpenSettings =
                      [dashboard = dashboard] { dashboard->openSettings(MacSettingsCategory::autoClean); },
                  .onReveal = [dashboard = dashboard](const Path& item) { dashboard->reveals.reveal(item); },
                  .onShowCheckResult = hasResult ? std::function<void()>(showCheck) : nullptr,
                  .checkObstacle = models.ongoingWork->obstacleText(FileWork::check, copy)},
      .copy = copy};
}
