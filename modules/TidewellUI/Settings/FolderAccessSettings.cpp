#include "TidewellUI/Settings/FolderAccessSettings.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Page/MacSettingsRow.h"
#include "TidewellUI/Page/OffBecause.h"
#include "TidewellUI/Wording/SkippedItemTexts.h"
#include "views/Views.h"

namespace {

View rowButton(const std::string& title, std::function<void()> action) {
  return button(title, std::move(action)) | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered})
         | idealSize();
}

}  // namespace

View FullDiskAccessRow::body(ViewContext&) const {
  const std::string detail =
      hasPassedProbe
          ? copy.text("보호된 사용자 위치 읽기 테스트 통과", "Protected user-location read check passed")
                + "\n"
                + copy.text("Pebblo는 계속 안전한 사용자 정리 위치만 스캔합니다.",
                            "Pebblo still scans only its safe user cleanup locations.")
          : copy.text("시스템 설정에서 Pebblo를 추가한 뒤 켜세요",
                      "Add Pebblo in System Settings, then turn it on");
  return MacSettingsRow{.title = copy.text("전체 디스크 접근", "Full Disk Access"),
                        .detail = detail,
                        .trailing = rowButton(copy.text("설정 열기", "Open Settings"), onOpenSettings)};
}

View HomeFolderRow::body(ViewContext&) const {
  if (!bookmark)
    return MacSettingsRow{.title = copy.text("아직 고른 폴더가 없어요", "No folder selected yet"),
                          .trailing = rowButton(copy.selectHomeFolderTitle(), onGrant)};
  return MacSettingsRow{
      .title = copy.text("선택 폴더 접근", "Selected folder access"),
      .detail = copy.text("접근 권한 저장됨: {}", "Access saved: {}", bookmark->fallbackPath),
      .trailing = rowButton(copy.revokeAccessTitle(), onRevoke) | offBecause(obstacle)};
}

View AccessDiagnosticsRow::body(ViewContext&) const {
  return MacSettingsRow{.title = copy.text("스캔 접근 기록", "Latest Scan Access Evidence"),
                        .detail = permissionEvidenceSummary(permissionSkipCount, false, copy)};
}
