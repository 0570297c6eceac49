#include "TidewellApplication/DailyCleanup.h"

#include "TidewellUI/AutoClean/MacAutoCleanSettingsModel.h"
#include "TidewellUI/Session/CleanupHistory.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "desktop/Application.h"
#include "desktop/SuddenTermination.h"

DailyCleanup::DailyCleanup(MacCleanerDashboardDependencies models)
    : models_(std::move(models)),
      runGuard_(SuddenTermination::setAllowed),
      scheduler_(std::make_shared<MacAutoCleanScheduler>(models_.autoClean->runner(), runGuard_,
                                                         models_.ongoingWork)) {
  scheduler_->onRunFinished = [this](const AutoCleanRunSummary&) { showResults(); };
  const std::weak_ptr scheduler = scheduler_;
  models_.autoClean->onConfigChanged = [scheduler] {
    if (const auto running = scheduler.lock()) running->reschedule();
  };
  constexpr double launchDelay = 60;
  scheduler_->start(launchDelay, Application::computerWoke(), Application::becameActive());
  settling_.start([runner = models_.autoClean->runner()] { runner.settleLeftoverTalliesAtLaunch(); },
                  [this] { showResults(); });
}

void DailyCleanup::showResults() const {
  models_.history->load();
  models_.autoClean->refresh();
}
