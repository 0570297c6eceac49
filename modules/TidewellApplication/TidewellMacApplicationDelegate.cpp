#include "TidewellApplication/TidewellMacApplicationDelegate.h"

#include "TidewellUI/Animals/MacMainAnimalIcon.h"
#include "TidewellUI/Animals/MacMenuBarCatView.h"
#include "TidewellUI/AutoClean/MacAutoCleanSettingsModel.h"
#include "TidewellUI/AutoClean/MacLoginItemModel.h"
#include "TidewellUI/Dashboard/MacCleanerDashboardView.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Language/TidewellDownloadAttribution.h"
#include "TidewellUI/Language/TidewellLaunchLanguageHint.h"
#include "TidewellUI/Language/TidewellLocalizer.h"
#include "TidewellUI/MenuBar/MacMainAnimalBundleIcon.h"
#include "TidewellUI/MenuBar/TidewellMenuBarStatusModel.h"
#include "TidewellUI/MenuBar/TidewellMenuBarStatusView.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/Session/StoredCopy.h"
#include "TidewellUI/Session/TidewellLaunchScanProbe.h"
#include "desktop/ApplicationMenu.h"
#include "desktop/LoginItem.h"
#include "foundation/CurrentProcess.h"
#include "foundation/FileStatus.h"
#include "foundation/HomeMoves.h"
#include "propertylist/Bundle.h"

namespace {

Task everyMinute(std::function<void()> action) {
  while (co_await Task::sleep(60)) action();
}

}  // namespace

void TidewellMacApplicationDelegate::applicationDidFinishLaunching() {
  noteHome();
  const Bundle& bundle = Bundle::main();
  TidewellLaunchLanguageHint::seedIfNeeded(Settings::standard(), bundle.info(),
                                           TidewellDownloadAttribution::originURLs(bundle));
  TidewellLocalizer::readFiles();
  auto dependencies = MacCleanerDashboardDependencies::live();
  if (const auto program = bundle.executable()) {
    const LoginItem item(std::string(applicationIdentifier), std::string(TidewellCopy::appName), *program);
    item.renew();
    dependencies.loginItem = std::make_shared<MacLoginItemModel>(item);
  }
  if (dependencies.isDeveloperID)
    dependencies.iconSync = MacMainAnimalBundleIconSync::live(applicationIdentifier);
  dashboard_.emplace(std::move(dependencies));
  const auto& models = dashboard_->models;
  readiness_.emplace(models);
  std::vector<MacAutoCleanRunGuard> guards = models.runGuards();
  if (models.autoClean) {
    dailyCleanup_.emplace(models);
    guards.push_back(dailyCleanup_->runGuard());
  }
  terminationGate_.emplace(std::move(guards));

  showCommands();
  observations_.push_back(Settings::standard().observe(appLanguageStorageKey, [this] { showCommands(); }));
  observations_.push_back(Settings::standard().observe(mainAnimalStorageKey, [this] { showMainAnimal(); }));
  observations_.push_back(Settings::standard().observe(appearanceModeStorageKey, [this] { colorTitle(); }));
  observations_.push_back(models.ongoingWork->observe([this] {
    endWhenIdle();
    giveBackMemorySoon();
  }));
  if (const auto program = bundle.executable())
    everyMinute([this, program = *program] { endIfRemoved(program); });

  // At the login nobody has asked to see it.
  if (!LoginItem::hasStartedThisProgram()) MainQueue::post([this] { openDashboardWindow(); });
  MainQueue::post([this] { showStatusItem(); });
  if (const auto probe = TidewellLaunchScanProbe::configuration())
    TidewellLaunchScanProbe::run(models.cleanerViewModel, *probe);
}

void TidewellMacApplicationDelegate::showCommands() {
  const TidewellCopy copy = storedCopy(Settings::standard());
  const TidewellMenuBarStrings strings = {copy};
  Application::setLanguage(std::string(rawValue(copy.language)));
  ApplicationMenu::show(
      {{.title = strings.openTitle(), .action = [this] { openDashboardWindow(); }, .isForStatusItem = true},
       {.title = copy.text("설정…", "Settings…"), .action = [this] { openSettings(); }, .key = ','},
       {.title = strings.quitTitle(), .action = Application::terminate, .key = 'q'}});
}

void TidewellMacApplicationDelegate::showStatusItem() {
  const auto openDashboard = [this] {
    statusItem_->closePopover();
    openDashboardWindow();
  };
  statusItem_.emplace(std::string(TidewellCopy::appName), TidewellMenuBarStatusView::popoverContentSize,
                      TidewellMenuBarStatusView{.model = dashboard_->models.status.get(),
                                                .onOpenDashboard = openDashboard,
                                                .onQuit = Application::terminate});
  showMainAnimal();
  dashboard_->models.status->startPolling();
}

void TidewellMacApplicationDelegate::showMainAnimal() {
  const MacNowAnimal animal = Settings::standard().choice(mainAnimalStorageKey, MacNowAnimal::cat);
  if (statusItem_) statusItem_->setImage(MacMenuBarCatView::statusItemImage(animal));
  Application::setIcon(mainAnimalAppIconImage(animal, 256));
  if (const auto& icon = dashboard_->models.iconSync) icon->requestSync(animal);
}

bool TidewellMacApplicationDelegate::applicationShouldGiveWay() {
  if (!CurrentProcess::isProgramReplaced() || (window_ && window_->isVisible())) return false;
  const auto& models = dashboard_->models;
  const bool mayUndo =
      (*models.cleanerViewModel->moves)->mayBeUndone() || (*models.insightsViewModel->moves)->mayBeUndone();
  return !mayUndo && readiness_->canRelaunchForUpdate();
}

ApplicationDelegate::TerminateReply TidewellMacApplicationDelegate::applicationShouldTerminate() {
  if (!terminationGate_) return TerminateReply::now;
  return terminationGate_->shouldTerminate(Application::replyToShouldTerminate) ? TerminateReply::now
                                                                                : TerminateReply::later;
}

void TidewellMacApplicationDelegate::openDashboardWindow() {
  dashboard_->models.coordinator->showDashboard();
  showDashboardWindow();
}

void TidewellMacApplicationDelegate::openSettings() {
  if (!window_ || !window_->hasSheet()) {
    // At once, so that nobody sees the page before it.
    dashboard_->covers.open(MacDashboardSection::settings);
    dashboard_->models.coordinator->showSettings();
  }
  showDashboardWindow();
}

void TidewellMacApplicationDelegate::showDashboardWindow() {
  endsWhenIdle_ = false;
  if (!window_) {
    window_.emplace(Window::Options{.title = std::string(TidewellCopy::appName),
                                    .size = {1240, 820},
                                    .minimumSize = {720, 700},
                                    .identifier = "tidewell-dashboard",
                                    .onClose = [this] { handleWindowClosed(); }},
                    MacCleanerDashboardView{&*dashboard_});
  }
  colorTitle();
  window_->reveal();
}

void TidewellMacApplicationDelegate::colorTitle() {
  const auto mode = Settings::standard().choice(appearanceModeStorageKey, TidewellLook().appearanceMode);
  if (window_) window_->setTitleScheme(preferredColorScheme(mode));
}

void TidewellMacApplicationDelegate::handleWindowClosed() {
  dashboard_->forgetFindings();
  giveBackMemorySoon();
  if (statusItem_ && statusItem_->isShown()) return;
  if (const WorkWithoutWindow work = workWithoutWindow(); work.isAny()) {
    sayOnceThatItKeepsRunning(work);
    return;
  }
  endsWhenIdle_ = true;
  endWhenIdle();
}

WorkWithoutWindow TidewellMacApplicationDelegate::workWithoutWindow() const {
  const auto& models = dashboard_->models;
  return {.hasReminders = models.status->areRemindersOn(),
          .hasAutomaticCleanup = dailyCleanup_ && models.autoClean->config->isEnabled};
}

Task TidewellMacApplicationDelegate::sayOnceThatItKeepsRunning(WorkWithoutWindow work) {
  constexpr std::string_view saidKey = "tidewell.keepsRunningSaid";
  if (Settings::standard().boolean(saidKey)) co_return;
  const TidewellMenuBarStrings strings = {storedCopy(Settings::standard())};
  const Notification notification = {.identifier = "tidewell.keeps-running",
                                     .title = strings.keepsRunningTitle(),
                                     .body = strings.keepsRunningBody(work),
                                     .clickTitle = strings.openTitle(),
                                     .button = {{strings.quitTitle(), Application::terminate}}};
  if (co_await notification.show()) Settings::standard().set(saidKey, true);
}

void TidewellMacApplicationDelegate::endWhenIdle() {
  if (endsWhenIdle_ && readiness_->canRelaunchForUpdate()) Application::terminate();
}

void TidewellMacApplicationDelegate::endIfRemoved(const Path& program) {
  // An update puts another file there.
  const bool isRemoved = CurrentProcess::isProgramReplaced() && !itemExists(program);
  const bool isInSight = window_ && window_->isVisible();
  if (isRemoved && !isInSight && readiness_->canRelaunchForUpdate()) Application::terminate();
}

void TidewellMacApplicationDelegate::giveBackMemorySoon() {
  givingBackMemory_.cancel();
  givingBackMemory_ = []() -> Task {
    constexpr double moment = 10;
    if (!co_await Task::sleep(moment)) co_return;
    // Not as utility work: that would hold up the main thread for longer.
    co_await Task::detached(TaskPriority::userInitiated, CurrentProcess::giveBackFreedMemory);
  }();
}
