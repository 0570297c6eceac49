#include "TidewellUI/Dashboard/Pages/InsightPage.h"

#include "TidewellUI/Dashboard/Pages/RevealNotice.h"
#include "TidewellUI/Insights/InsightSectionPage.h"
#include "TidewellUI/Page/MessageLines.h"
#include "views/Views.h"

namespace {

/// Those that went to the Trash from this page and are still there to be put back.
std::vector<CleanedItem> movedItems(const MacDashboard& dashboard, MacInsightFileSection section) {
  const auto& result = *dashboard.models.insightsViewModel->latestMoveResult;
  std::vector<CleanedItem> items;
  if (!result || *dashboard.state->insightMoveSection != section) return items;
  for (const CleanedItem& item : result->cleanedItems)
    if (item.wasMovedToTrash()) items.push_back(item);
  return items;
}

}  // namespace

View InsightPage::body(ViewContext& context) const {
  MacInsightsViewModel& insights = *dashboard->models.insightsViewModel;
  context.observe(insights);
  context.observe(*dashboard->models.cleanerViewModel);
  context.observe(*dashboard->models.trash);
  context.observe(*dashboard->state);

  const InsightSectionPage page = {
      .section = section,
      .review = *insights.review,
      .selectedIDs = std::make_shared<const std::set<std::string>>(*insights.selectedIDs),
      .movedCount = std::ssize(movedItems(*dashboard, section)),
      .actions = {
          .onBack = [coordinator = dashboard->models.coordinator] { coordinator->closeCheckDetail(); },
          .onMove = [dashboard = dashboard, section = section] { dashboard->insightMoves.request(section); },
          .onUndo =
              [dashboard = dashboard, section = section] {
                std::set<std::string> ids;
                for (const CleanedItem& item : movedItems(*dashboard, section)) ids.insert(item.candidate.id);
                dashboard->insightMoves.restore(ids);
              },
          .onOpenTrash =
              [dashboard = dashboard, section = section] {
                std::vector<Path> places;
                for (const CleanedItem& item : movedItems(*dashboard, section))
                  places.push_back(*item.destinationURL);
                MacFileReveals::revealAll(std::move(places));
              },
          .file = {.onToggle = [&insights](const auto& ids) { insights.toggleSelection(ids); },
                   .onReveal = [dashboard =
                                    dashboard](const Path& file) { dashboard->reveals.reveal(file); }}},
      .copy = copy,
      .isSelectionEnabled = !insights.isBusy(),
      .isMoveEnabled = dashboard->insightMoves.canMove(),
      .status = vstack({.alignment = Alignment::leading},
                       MessageLines{*insights.noticeMessage, *insights.errorMessage,
                                    dashboard->models.insightRecordNotice(copy)},
                       RevealNotice{dashboard->state, copy})};
  return page | onAppear([&insights] { insights.lookAgain(); });
}
