#include "TidewellUI/Page/CustomFolderPanel.h"

#include <algorithm>

#include "desktop/FilePanels.h"
#include "foundation/HostFolders.h"
#include "text/Lists.h"
#include "views/Accessibility.h"

bool addChosenScanFolders(CustomScanFolderStore& store, const TidewellCopy& copy) {
  const FolderPanel panel = {
      .message = copy.text(
          "직접 선택한 폴더를 정리 스캔에 추가합니다. 접근 권한은 다음 실행에도 사용할 수 있게 저장됩니다.",
          "Add user-selected folders to the cleanup scan. Access is saved with security-scoped bookmarks."),
      .prompt = copy.text("폴더 추가", "Add Folder"),
      .start = HostFolders().home(),
      .allowsSeveral = true};
  const std::vector<Path> chosen = panel.choose();
  if (!store.addFolders(chosen)) return false;
  std::vector<std::string> added;
  for (const CustomScanFolder& folder : *store.folders)
    if (std::ranges::find(chosen, Path(folder.fallbackPath)) != chosen.end())
      added.push_back(folder.displayName);
  announce(copy.text("추가했습니다: {}", "Added: {}", joinedWithAnd(added, copy.locale())));
  return true;
}
