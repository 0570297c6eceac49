/*
 * Asks for folders, hands them to the store and announces the names of those it then holds.
 */
#include "TidewellUI/Page/CustomFolderPanel.h"

#include <algorithm>

#include "desktop/FilePanels.h"
#include "foundation/HostFolders.h"
#include "text/Lists.h"
#include "views/Accessibility.h"

bool addChosenScanFolders(CustomScanFolderStore& store, const TidewellCopy& copy) {
  const FolderPanel panel = {.message = copy.text("점검이 함께 살펴볼 폴더를 고르세요.",
                                                  "Choose folders that the check looks into as well."),
                             .prompt = copy.text("폴더 추가", "Add Folder"),
                             .start = HostFolders().home(),
                             .allowsSeveral = true};
  const std::vector<Path> chosen = panel.choose();
  // When the store takes nothing, nothing is spoken either.
  if (!store.addFolders(chosen)) return false;
  // The display names are the store's, so they can be read only after the adding. They are spoken
  // in the store's order, not in that of the choice, and found by comparing paths.
  std::vector<std::string> added;
  for (const CustomScanFolder& folder : *store.folders)
    if (std::ranges::find(chosen, Path(folder.fallbackPath)) != chosen.end())
      added.push_back(folder.displayName);
  announce(copy.text("추가했습니다: {}", "Added: {}", joinedWithAnd(added, copy.locale())));
  return true;
}
