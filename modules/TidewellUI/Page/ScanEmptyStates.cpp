#include "TidewellUI/Page/ScanEmptyStates.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Page/EmptyStateCard.h"
#include "TidewellUI/Page/OffBecause.h"
#include "views/Views.h"

namespace {

View secondary(const std::string& title, const std::function<void()>& action) {
  if (!action) return {};
  return button(title, action) | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered});
}

const Modifier primary = buttonStyle(TidewellButtonStyle{TidewellButtonKind::primary});

}  // namespace

View ReadyToScanEmptyState::body(ViewContext&) const {
  return EmptyStateCard{
      .glyph = TidewellGlyph::magnifier,
      .title = copy.text("스캔 준비 완료", "Ready to scan"),
      .message = copy.text(
          "스캔을 시작하면 정리할 항목과 그 크기를 볼 수 있습니다. 스캔만으로는 아무것도 옮기지 않습니다.",
          "Start a scan to see what can be cleaned up and how much space it takes. A scan moves nothing."),
      .actions = button(copy.text("스캔 시작", "Scan now"), onScan) | primary | offBecause(obstacle)};
}

View HomeFolderEmptyState::body(ViewContext&) const {
  return EmptyStateCard{
      .glyph = TidewellGlyph::folder,
      .title = copy.text("홈 폴더 접근 권한 허용", "Grant Home Folder Access"),
      .message = copy.text("Pebblo가 홈 폴더에 접근할 수 있어야 저장 공간 분석을 시작할 수 있습니다. 접근을 "
                           "허용하면 분석이 자동으로 시작됩니다.",
                           "Pebblo needs access to your home folder before insights can run. Grant home "
                           "folder access and the scan will start automatically."),
      .actions = button(copy.selectHomeFolderTitle(), onChoose) | primary | offBecause(obstacle)};
}

View SkippedItemsEmptyState::body(ViewContext&) const {
  return EmptyStateCard{
      .glyph = TidewellGlyph::warning,
      .title = copy.permissionSkippedCount(skippedCount),
      .message = copy.permissionSkippedAdvice(),
      .actions = group(secondary(copy.reviewSkippedItemsTitle(), onReview),
                       button(copy.scanAgainTitle(), onScanAgain) | primary | offBecause(obstacle))};
}

View NoCandidatesEmptyState::body(ViewContext&) const {
  return EmptyStateCard{.glyph = TidewellGlyph::check,
                        .title = copy.noCleanupCandidatesTitle(),
                        .message = copy.noCleanupCandidatesMessage(),
                        .actions = group(secondary(copy.adjustScopeTitle(), onAdjustScope),
                                         button(copy.text("폴더 추가", "Add Folder"), onAddFolder) | primary
                                             | offBecause(obstacle))};
}
