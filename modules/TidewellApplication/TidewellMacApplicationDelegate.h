#pragma once

#include "TidewellApplication/DailyCleanup.h"
#include "TidewellUI/Dashboard/MacDashboard.h"
#include "TidewellUI/Dashboard/MacDashboardUpdateReadiness.h"
#include "TidewellUI/MenuBar/TidewellMenuBarStrings.h"
#include "TidewellUI/Quitting/MacAutoCleanTerminationGate.h"
#include "desktop/Application.h"
#include "desktop/StatusItem.h"
#include "desktop/Window.h"

/// The running program: its window, its commands, its place on the desktop, and its end.
class TidewellMacApplicationDelegate final : public ApplicationDelegate {
 public:
  static constexpr std::string_view applicationIdentifier = "com.veltmark.Tidewell";

  TidewellMacApplicationDelegate() = default;

  void applicationDidFinishLaunching() override;
  /// After an update, once nobody would miss anything of this process.
  bool applicationShouldGiveWay() override;
  void applicationShouldHandleReopen() override { openDashboardWindow(); }
  TerminateReply applicationShouldTerminate() override;

  void openDashboardWindow();
  void openSettings();

 private:
  void showCommands();
  void showStatusItem();
  /// The main animal is the program's face.
  void showMainAnimal();
  void showDashboardWindow();
  void colorTitle();

  /// With a status icon the program just goes on. Without one nobody could see it any more, so it ends with
  /// its window; but a move, restore or deletion comes to its end first.
  void handleWindowClosed();
  WorkWithoutWindow workWithoutWindow() const;
  static Task sayOnceThatItKeepsRunning(WorkWithoutWindow work);
  void endWhenIdle();
  /// Once its file is gone, no command reaches the program any more, and nobody expects it to clean up.
  void endIfRemoved(const Path& program);
  /// A moment after the last change, when the page that shows what came of it stands.
  void giveBackMemorySoon();

  std::optional<MacDashboard> dashboard_;
  std::optional<MacDashboardUpdateReadiness> readiness_;
  std::optional<DailyCleanup> dailyCleanup_;
  std::optional<MacAutoCleanTerminationGate> terminationGate_;
  std::optional<Window> window_;
  std::optional<StatusItem> statusItem_;
  std::vector<Observation> observations_;
  bool endsWhenIdle_ = false;
  Task givingBackMemory_;
};
