#include "TidewellUI/Page/CustomFolderPanel.h"

#include "desktop/FilePanels.h"
#include "foundation/HostFolders.h"

std::vector<Path> chooseCustomScanFolders(const TidewellCopy& copy) {
  return FolderPanel{
      .message = copy.text(
          "직접 선택한 폴더를 정리 스캔에 추가합니다. 접근 권한은 다음 실행에도 사용할 수 있게 저장됩니다.",
          "Add user-selected folders to the cleanup scan. Access is saved with security-scoped bookmarks."),
      .prompt = copy.text("폴더 추가", "Add Folder"),
      .start = HostFolders().home(),
      .allowsSeveral = true}
      .choose();
}
