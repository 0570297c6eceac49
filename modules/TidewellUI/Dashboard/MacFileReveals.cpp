#include "TidewellUI/Dashboard/MacFileReveals.h"

#include <ranges>

#include "TidewellUI/Session/StoredCopy.h"
#include "desktop/FileManager.h"
#include "foundation/FileStatus.h"
#include "foundation/HostFolders.h"
#include "foundation/Trash.h"

namespace {

void alert(MacDashboardState& state, const Path& item) {
  const TidewellCopy copy = storedCopy(Settings::standard());
  state.finderRevealAlert = FinderRevealAlert{.title = copy.couldNotOpenInFinderTitle(),
                                              .message = copy.revealFailed(HostFolders().abbreviated(item))};
}

}  // namespace

void MacFileReveals::reveal(const Path& item) {
  state_->finderRevealAlert = std::nullopt;
  state_->finderRevealNotice = std::nullopt;
  show(state_, item);
}

void MacFileReveals::reveal(const MacTrashBatch& batch) {
  constexpr size_t most = 50;
  std::vector<Path> items;
  for (const CleanedItem& item : batch.items | std::views::take(most)) items.push_back(*item.destinationURL);
  state_->finderRevealAlert = std::nullopt;
  if (!items.empty()) showAll(state_, std::move(items));
}

void MacFileReveals::openTrash() {
  state_->finderRevealAlert = std::nullopt;
  open(state_, Trash::ofHome().folder());
}

Task MacFileReveals::open(std::shared_ptr<MacDashboardState> state, Path folder) {
  if (!co_await FileManager::open(folder)) alert(*state, folder);
}

Task MacFileReveals::showAll(std::shared_ptr<MacDashboardState> state, std::vector<Path> items) {
  const Path folder = items.front().parent();
  if (!co_await FileManager::select(std::move(items))) alert(*state, folder);
}

Task MacFileReveals::show(std::shared_ptr<MacDashboardState> state, Path item) {
  const auto found =
      co_await Task::detached(TaskPriority::userInitiated, [item] { return FileStatus::of(item); });
  if (found && co_await FileManager::select({item})) co_return;

  const TidewellCopy copy = storedCopy(Settings::standard());
  const std::string shownPath = HostFolders().abbreviated(item);
  const bool hasGone = !found && found.error().isMissing();
  const bool isParentShown = hasGone && co_await FileManager::open(item.parent());
  if (isParentShown) {
    state->finderRevealNotice = FinderRevealNotice{.title = copy.openedParentFolderTitle(),
                                                   .message = copy.revealOpenedParentFolder(shownPath)};
  } else {
    alert(*state, item);
  }
}
