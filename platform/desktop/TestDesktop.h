#pragma once

#include <optional>
#include <string>
#include <vector>

#include "desktop/FilePanels.h"
#include "desktop/SystemSettings.h"
#include "desktop/WebPage.h"
#include "foundation/Task.h"
#include "views/Presentation.h"

/// Stands in for the desktop while it lives, so that code which asks something of it can be tested
/// without one:
///
///     TestDesktop desktop;
///     desktop.fileToSave = folder / "report.csv";
///     driver.press("Export…");
///     EXPECT_THAT(desktop.selectedItems, ElementsAre(folder / "report.csv"));
///
/// `Application::becameActive().changed()` and `DesktopAppearance::shared()` work without it.
class TestDesktop {
 public:
  TestDesktop();
  ~TestDesktop();
  TestDesktop(const TestDesktop&) = delete;
  TestDesktop& operator=(const TestDesktop&) = delete;

  // What the user does

  /// Chosen in the next panels; nothing stands for "Cancel".
  std::vector<Path> folders;
  std::optional<Path> fileToSave;
  /// Presses a button of the alert that is shown.
  void answerAlert(std::string_view button);

  // What the desktop has

  bool hasFileManager = true;
  bool hasSystemSettings = false;

  // What it was asked for

  std::vector<FolderPanel> folderPanels;
  std::vector<SavePanel> savePanels;
  std::vector<Path> selectedItems;
  std::vector<Path> openedFolders;
  int notedTrashChanges = 0;
  std::vector<WebPage> webPages;
  std::vector<SystemSettings::Page> settingsPages;
  std::string copiedText;
  std::optional<Dialog> alert;
  bool isAskedToTerminate = false;

 private:
  friend class Alert;
  friend class Application;
  friend class FileManager;
  friend struct FolderPanel;
  friend class Pasteboard;
  friend struct SavePanel;
  friend class SystemSettings;
  friend class WebPage;

  static TestDesktop* current();

  TaskOf<bool> select(std::vector<Path> items);
  TaskOf<bool> open(Path folder);
  std::vector<Path> choose(const FolderPanel& panel);
  std::optional<Path> choose(const SavePanel& panel);
};
