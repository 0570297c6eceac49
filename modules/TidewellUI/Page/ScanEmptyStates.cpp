#include "TidewellUI/Page/ScanEmptyStates.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Page/EmptyStateCard.h"
#include "views/Views.h"

namespace {

View secondary(const std::string& title, const std::function<void()>& action) {
  if (!action) return {};
  return button(title, action) | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered});
}

const Modifier primary = buttonStyle(TidewellButtonStyle{TidewellButtonKind::primary});

}  // namespace

View SkippedItemsEmptyState::body(ViewContext&) const {
  return EmptyStateCard{.glyph = TidewellGlyph::warning,
                        .title = copy.permissionSkippedCount(skippedCount),
                        .message = copy.permissionSkippedAdvice(),
                        .actions = group(secondary(copy.reviewSkippedItemsTitle(), onReview),
                                         button(copy.scanAgainTitle(), onScanAgain) | primary)};
}

View NoCandidatesEmptyState::body(ViewContext&) const {
  return EmptyStateCard{.glyph = TidewellGlyph::check,
                        .title = copy.noCleanupCandidatesTitle(),
                        .message = copy.noCleanupCandidatesMessage(),
                        .actions = group(secondary(copy.adjustScopeTitle(), onAdjustScope),
                                         button(copy.text("폴더 추가", "Add Folder"), onAddFolder) | primary
                                             | disabled(!canAddFolder))};
}
