#pragma once

#include "TidewellUI/Dashboard/MacDashboard.h"
#include "TidewellUI/Quitting/MacAutoCleanTerminationGate.h"
#include "desktop/Application.h"
#include "desktop/Window.h"

/// The running program: its window, its commands, and its end.
class TidewellMacApplicationDelegate final : public ApplicationDelegate {
 public:
  static constexpr std::string_view applicationIdentifier = "com.veltmark.Tidewell";

  TidewellMacApplicationDelegate() = default;

  void applicationDidFinishLaunching() override;
  void applicationShouldHandleReopen() override { openDashboardWindow(); }
  TerminateReply applicationShouldTerminate() override;

  void openDashboardWindow();
  void openSettings();

 private:
  void showCommands();
  void showDashboardWindow();
  /// Nobody could reach the program any more, so it ends; a move, restore or purge comes to its end first.
  void handleWindowClosed();
  bool isMovingFiles() const;

  std::optional<MacDashboard> dashboard_;
  std::optional<MacAutoCleanTerminationGate> terminationGate_;
  std::optional<Window> window_;
  std::vector<Observation> observations_;
};
