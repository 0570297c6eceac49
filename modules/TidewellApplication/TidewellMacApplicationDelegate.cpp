#include "TidewellApplication/TidewellMacApplicationDelegate.h"

#include "TidewellUI/Dashboard/MacCleanerDashboardView.h"
#include "TidewellUI/Language/TidewellDownloadAttribution.h"
#include "TidewellUI/Language/TidewellLaunchLanguageHint.h"
#include "TidewellUI/Session/StoredCopy.h"
#include "desktop/ApplicationMenu.h"
#include "propertylist/Bundle.h"

void TidewellMacApplicationDelegate::applicationDidFinishLaunching() {
  const Bundle& bundle = Bundle::main();
  TidewellLaunchLanguageHint::seedIfNeeded(Settings::standard(), bundle.info(),
                                           TidewellDownloadAttribution::originURLs(bundle));
  dashboard_.emplace(MacCleanerDashboardDependencies::live());
  const auto& models = dashboard_->models;
  terminationGate_.emplace(std::vector{models.trash->runGuard(), models.cleanerViewModel->runGuard,
                                       models.insightsViewModel->runGuard});
  showCommands();
  observations_.push_back(Settings::standard().observe(appLanguageStorageKey, [this] { showCommands(); }));
  MainQueue::post([this] { openDashboardWindow(); });
}

void TidewellMacApplicationDelegate::showCommands() {
  const TidewellCopy copy = storedCopy(Settings::standard());
  Application::setLanguage(std::string(rawValue(copy.language)));
  ApplicationMenu::show(
      {{.title = copy.text("Pebblo 열기", "Open Pebblo"), .action = [this] { openDashboardWindow(); }},
       {.title = copy.text("설정…", "Settings…"), .action = [this] { openSettings(); }, .key = ','},
       {.title = copy.text("Pebblo 종료", "Quit Pebblo"), .action = Application::terminate, .key = 'q'}});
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
  if (!window_ || !window_->hasSheet()) dashboard_->models.coordinator->showSettings();
  showDashboardWindow();
}

void TidewellMacApplicationDelegate::showDashboardWindow() {
  if (!window_) {
    window_.emplace(Window::Options{.title = std::string(TidewellCopy::appName),
                                    .size = {1240, 820},
                                    .minimumSize = {1024, 700},
                                    .identifier = "tidewell-dashboard",
                                    .remembersFrame = true,
                                    .onClose = [this] { handleWindowClosed(); }},
                    MacCleanerDashboardView{&*dashboard_});
  }
  window_->reveal();
}

void TidewellMacApplicationDelegate::handleWindowClosed() {
  const auto endWhenDone = [this] {
    if (!window_->isVisible() && !isMovingFiles()) Application::terminate();
  };
  const auto& models = dashboard_->models;
  observations_.push_back(models.cleanerViewModel->observe(endWhenDone));
  observations_.push_back(models.insightsViewModel->observe(endWhenDone));
  observations_.push_back(models.trash->observe(endWhenDone));
  endWhenDone();
}

bool TidewellMacApplicationDelegate::isMovingFiles() const {
  const auto& models = dashboard_->models;
  return models.cleanerViewModel->runGuard.hasProtectedRun()
         || models.insightsViewModel->runGuard.hasProtectedRun()
         || models.trash->runGuard().hasProtectedRun();
}
