#include "TidewellUI/Review/CustomFoldersPage.h"

#include <algorithm>

#include "TidewellUI/Design/TidewellGroupedList.h"
#include "TidewellUI/Page/EmptyStateCard.h"
#include "TidewellUI/Page/MacCheckDetailView.h"
#include "TidewellUI/Page/MoveFooter.h"
#include "TidewellUI/Page/SelectAllHead.h"
#include "TidewellUI/Review/CandidateRowView.h"
#include "TidewellUI/Review/CleanupPreviewPanel.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "views/Views.h"

View CustomFoldersPage::body(ViewContext&) const {
  constexpr CleanupCategory category = CleanupCategory::customFolder;
  const MacCheckCandidates candidates = checkCandidates(*report, category);
  const MacCheckRowSelection selection = MacCheckChoice::of(candidates, selectedIDs, *report).selection;
  MacCheckCandidates chosen;
  std::ranges::copy_if(candidates, std::back_inserter(chosen), [this](const CleanupCandidate* candidate) {
    return selectedIDs.contains(candidate->id);
  });
  const auto preview = CleanupSelectionPreview::of(chosen);

  const auto count = static_cast<std::int64_t>(candidates.size());
  const View head =
      SelectAllHead{.summary = copy.foundAcrossItemsText(count),
                    .selection = selection,
                    .onToggle = actions.onToggleAll,
                    .isEnabled = count > 0,
                    .accessibilityLabel = selectAllText(copy.categoryName(category), selection, copy)};
  return MacCheckDetailView{
      .title = copy.categoryName(category),
      .summary = copy.categoryDescription(category),
      .copy = copy,
      .onBack = actions.onBack,
      .content = vstack({.alignment = Alignment::leading, .spacing = 18},
                        vstack({.alignment = Alignment::leading, .spacing = 10}, head, list(candidates)),
                        CleanupPreviewPanel{preview, copy}),
      .footer =
          MoveFooter{.status = status,
                     .summary = copy.selectionSummary(preview.count, formattedByteCount(preview.bytes, copy)),
                     .moveTitle = copy.moveSelectedToTrashTitle(),
                     .onMove = actions.onMove,
                     .isEnabled = preview.count > 0,
                     .obstacle = obstacle}};
}

View CustomFoldersPage::list(const MacCheckCandidates& candidates) const {
  if (candidates.empty()) return EmptyListNote{copy.noCleanupCandidatesTitle()};
  const auto chosen = std::make_shared<const std::set<std::string>>(selectedIDs);
  return TidewellGroupedList{.isLazy = true,
                             .rows = forEachInView(candidates, &CleanupCandidate::id,
                                                   [report = report, chosen, actions = actions.candidate,
                                                    copy = copy](const CleanupCandidate* candidate) {
                                                     return CandidateRowView{*candidate,
                                                                             chosen->contains(candidate->id),
                                                                             actions, copy};
                                                   })};
}
