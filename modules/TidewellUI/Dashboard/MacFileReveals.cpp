#include "TidewellUI/Dashboard/MacFileReveals.h"

#include "TidewellUI/Session/StoredCopy.h"
#include "desktop/FileManager.h"
#include "foundation/FileStatus.h"
#include "foundation/HostFolders.h"

void MacFileReveals::reveal(const Path& item) {
  state_->finderRevealAlert = std::nullopt;
  state_->finderRevealNotice = std::nullopt;
  show(state_, item);
}

void MacFileReveals::revealAll(std::vector<Path> items) {
  constexpr size_t most = 50;
  if (items.size() > most) items.resize(most);
  if (!items.empty()) FileManager::select(std::move(items));
}

Task MacFileReveals::show(std::shared_ptr<MacDashboardState> state, Path item) {
  const bool isThere = FileStatus::of(item).has_value();
  if (isThere && co_await FileManager::select({item})) co_return;

  const TidewellCopy copy = storedCopy(Settings::standard());
  const std::string shownPath = HostFolders().abbreviated(item);
  const bool isParentShown = !isThere && co_await FileManager::open(item.parent());
  if (isParentShown) {
    state->finderRevealNotice = FinderRevealNotice{.title = copy.openedParentFolderTitle(),
                                                   .message = copy.revealOpenedParentFolder(shownPath)};
  } else {
    state->finderRevealAlert =
        FinderRevealAlert{.title = copy.couldNotOpenInFinderTitle(), .message = copy.revealFailed(shownPath)};
  }
}
