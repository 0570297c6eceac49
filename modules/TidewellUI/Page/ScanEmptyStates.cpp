#include "TidewellUI/Page/ScanEmptyStates.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Page/EmptyStateCard.h"
#include "views/Views.h"

namespace {

const Modifier bordered = buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered});
const Modifier primary = buttonStyle(TidewellButtonStyle{TidewellButtonKind::primary});

}  // namespace

View SkippedItemsEmptyState::body(ViewContext&) const {
  return EmptyStateCard{.glyph = TidewellGlyph::warning,
                        .title = copy.permissionSkippedCount(skippedCount),
                        .message = copy.permissionSkippedAdvice(),
                        .actions = group(button(copy.reviewSkippedItemsTitle(), onReview) | bordered,
                                         button(copy.scanAgainTitle(), onScanAgain) | primary)};
}

View NoCandidatesEmptyState::body(ViewContext&) const {
  return EmptyStateCard{.glyph = TidewellGlyph::check,
                        .title = copy.noCleanupCandidatesTitle(),
                        .message = copy.noCleanupCandidatesMessage(),
                        .actions = group(button(copy.adjustScopeTitle(), onAdjustScope) | bordered,
                                         button(copy.text("폴더 추가", "Add Folder"), onAddFolder) | primary
                                             | disabled(!canAddFolder))};
}
