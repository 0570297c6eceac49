#include "TidewellUI/Insights/InsightSectionPage.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellGroupedList.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Insights/DuplicateReviewPanel.h"
#include "TidewellUI/Insights/InsightActionPanel.h"
#include "TidewellUI/Insights/InsightTexts.h"
#include "TidewellUI/Page/BesideOrBelow.h"
#include "TidewellUI/Page/Cards.h"
#include "TidewellUI/Page/EmptyStateCard.h"
#include "TidewellUI/Page/MacCheckDetailView.h"
#include "TidewellUI/Page/MoveFooter.h"
#include "TidewellUI/Page/OffBecause.h"
#include "TidewellUI/Page/SelectAllHead.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "views/Views.h"

namespace {

/// Says that things of this page are in the Trash, and how they come back.
struct MovedBanner {
  std::int64_t count;
  std::function<void()> onUndo, onOpenTrash;
  std::optional<std::string> obstacle;
  TidewellCopy copy;

  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    return besideOrBelow(
               {.textWidth = scaledFontSize(200, context)},
               vstack({.alignment = Alignment::leading, .spacing = 2},
                      text(movedItemsText(count, copy)) | idealHeight() | tidewellFont({14, Weight::medium})
                          | foreground(palette.ink),
                      text(spaceFreesUpText(copy)) | idealHeight() | tidewellFont({12})
                          | foreground(palette.secondaryText)),
               hstack({.spacing = 8}, button(copy.text("되돌리기", "Undo"), onUndo) | offBecause(obstacle),
                      button(copy.text("휴지통 열기", "Open Trash"), onOpenTrash))
                   | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered}))
           | noteBox({.horizontal = 14, .vertical = 10});
  }
};

std::string summaryOf(MacInsightFileSection section, const InsightReview& review, const TidewellCopy& copy) {
  const auto count = std::ssize(review.files(section));
  if (section != MacInsightFileSection::duplicates) return copy.foundAcrossItemsText(count);
  return copy.text("{}개 중복 묶음 · {}개 파일",
                   {"{} duplicate group · {} files", "{} duplicate groups · {} files"},
                   std::ssize(review.report().duplicateGroups), count);
}

}  // namespace

View InsightSectionPage::body(ViewContext& context) const {
  const bool isMovable = section != MacInsightFileSection::security;
  const InsightChoice choice = InsightChoice::of(*review, section, *selectedIDs);
  const View footer = MoveFooter{.status = status,
                                 .summary = insightMoveSummary(section, choice, copy),
                                 .moveTitle = insightMoveTitle(section, copy),
                                 .onMove = actions.onMove,
                                 .isEnabled = choice.count > 0,
                                 .obstacle = moveObstacle};
  const auto note = [&](const std::string& line) {
    return text(line) | tidewellFont({12}) | idealHeight()
           | foreground(TidewellDesign::palette(context).secondaryText);
  };
  const auto more = moreFilesText(section, review->report(), copy);
  const bool isEmpty = review->files(section).empty();
  return MacCheckDetailView{
      .title = copy.checkTitle(section),
      .summary = insightSectionSummary(section, copy),
      .copy = copy,
      .onBack = actions.onBack,
      .content = vstack({.alignment = Alignment::leading, .spacing = 18},
                        when(movedCount > 0,
                             [&] {
                               return MovedBanner{movedCount, actions.onUndo, actions.onOpenTrash,
                                                  undoObstacle, copy};
                             }),
                        vstack({.alignment = Alignment::leading, .spacing = 10}, head(context, choice),
                               when(leftOutText(review->report(), copy), note), when(more, note),
                               when(!isEmpty || !more, [&] { return list(); })),
                        InsightActionPanel{section, review, choice.count, choice.bytes, copy}),
      .footer = isMovable ? footer : status | padding({.top = 12})};
}

View InsightSectionPage::head(ViewContext& context, const InsightChoice& choice) const {
  const std::string summary = summaryOf(section, *review, copy);
  if (section == MacInsightFileSection::security)
    return text(summary) | tidewellFont({12}) | foreground(TidewellDesign::palette(context).secondaryText);
  const bool isAll = choice.selection == MacCheckRowSelection::all;
  const auto toggleAll = [isAll, toggle = actions.file.onToggle, review = review, section = section,
                          chosen = selectedIDs] {
    std::vector<std::string> ids;
    // Once all are chosen, those that people chose one by one go with them.
    for (const FileInsight* file : isAll ? review->files(section) : review->forAll(section))
      if (!isAll || chosen->contains(file->id)) ids.push_back(file->id);
    toggle(ids);
  };
  SelectAllHead head = {.summary = summary,
                        .selection = choice.selection,
                        .onToggle = toggleAll,
                        .isEnabled = !review->forAll(section).empty()};
  if (section == MacInsightFileSection::duplicates) {
    head.selectTitle = copy.text("원본이 분명한 사본 모두 선택", "Select all copies with a clear original");
    head.allSelectedText = insightMoveSummary(section, choice, copy);
  }
  return head;
}

View InsightSectionPage::list() const {
  if (section == MacInsightFileSection::duplicates)
    return DuplicateReviewPanel{review, selectedIDs, actions.file, copy};
  if (review->files(section).empty())
    return EmptyListNote{copy.text("표시할 항목 없음", "No items to show"),
                         insightSectionEmptyText(section, copy)};
  const std::shared_ptr<const InsightReview::Files> files(review, &review->files(section));
  return TidewellGroupedList{
      .isLazy = true,
      .rows = forEachInView(files, &FileInsight::id,
                            [review = review, selectedIDs = selectedIDs, actions = actions.file,
                             copy = copy](const FileInsight* file) {
                              return InsightFileRowView{.review = review,
                                                        .file = file,
                                                        .isSelected = selectedIDs->contains(file->id),
                                                        .actions = actions,
                                                        .copy = copy};
                            })};
}
