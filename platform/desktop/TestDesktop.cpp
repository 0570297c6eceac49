#include "desktop/TestDesktop.h"

#include <algorithm>
#include <stdexcept>

namespace {

TestDesktop* present = nullptr;

TaskOf<bool> answer(bool value) {
  co_return value;
}

}  // namespace

TestDesktop::TestDesktop() {
  present = this;
}
TestDesktop::~TestDesktop() {
  present = nullptr;
}
TestDesktop* TestDesktop::current() {
  return present;
}

void TestDesktop::answerAlert(std::string_view button) {
  const auto hasTitle = [&](const Dialog::Button& each) { return each.title == button; };
  // Taken away before the action runs, so that an alert which the action shows isn't lost. The
  // local copy keeps the action alive meanwhile.
  const std::optional<Dialog> shown = std::exchange(alert, std::nullopt);
  if (!shown) throw std::runtime_error("no alert is shown");
  const auto found = std::ranges::find_if(shown->buttons, hasTitle);
  if (found == shown->buttons.end()) throw std::runtime_error("the alert has no such button");
  if (found->action) found->action();
}

TaskOf<bool> TestDesktop::select(std::vector<Path> items) {
  selectedItems = std::move(items);
  return answer(hasFileManager);
}

TaskOf<bool> TestDesktop::open(Path folder) {
  openedFolders.push_back(std::move(folder));
  return answer(hasFileManager);
}

std::vector<Path> TestDesktop::choose(const FolderPanel& panel) {
  folderPanels.push_back(panel);
  return folders;
}

std::optional<Path> TestDesktop::choose(const SavePanel& panel) {
  savePanels.push_back(panel);
  return fileToSave;
}
