#include "TidewellUI/Dashboard/Pages/InsightPage.h"

#include "TidewellUI/Dashboard/Pages/DetailPhases.h"
#include "TidewellUI/Dashboard/Pages/RevealNotice.h"
#include "TidewellUI/Dashboard/Pages/WarningsSeen.h"
#include "TidewellUI/Insights/InsightReadyCard.h"
#include "TidewellUI/Insights/InsightSectionPage.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Page/MessageLines.h"
#include "TidewellUI/Page/ProgressViews.h"
#include "TidewellUI/Session/LatestOutcome.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "views/Views.h"

namespace {

View foundFiles(MacDashboard* dashboard, MacInsightFileSection section, const TidewellCopy& copy) {
  MacInsightsViewModel& insights = *dashboard->models.insightsViewModel;
  const OngoingFileWork& ongoingWork = *dashboard->models.ongoingWork;
  const MacTrashBatch::Shared moved = (*insights.moves)->latest();
  const bool isFromHere = *dashboard->state->insightMoveSection == section;
  return InsightSectionPage{
      .section = section,
      .review = *insights.review,
      .selectedIDs = std::make_shared<const std::set<std::string>>(*insights.selectedIDs),
      .movedCount = isFromHere && moved->restorableCount > 0 ? std::ssize(moved->items) : 0,
      .actions = {.onBack = dashboard->wayBack(),
                  .onMove = [=] { dashboard->insightMoves.request(section); },
                  .onUndo = [=, &insights] { insights.restore(MacTrashBatch::itemsOf(moved)); },
                  .onOpenTrash = [=] { dashboard->reveals.reveal(*moved); },
                  .file = {.onToggle = [&insights](const auto& ids) { insights.toggleSelection(ids); },
                           .onReveal = [=](const Path& file) { dashboard->reveals.reveal(file); }}},
      .copy = copy,
      .moveObstacle = ongoingWork.obstacleText(FileWork::move, copy),
      .undoObstacle = ongoingWork.obstacleText(FileWork::restore, copy),
      .status = vstack(
          {.alignment = Alignment::leading},
          MessageLines{dashboard->models.news(insights, copy)}
              | notesWarningSeen(dashboard->models.insightsViewModel, wordsOf(*insights.errorMessage, copy)),
          RevealNotice{dashboard->state, copy})};
}

}  // namespace

View InsightPage::body(ViewContext& context) const {
  const auto& insights = dashboard->models.insightsViewModel;
  context.observe(*dashboard->models.ongoingWork);
  context.observe(*dashboard->models.latestOutcome);
  context.observe(*insights);
  context.observe(*dashboard->state);

  const auto stop = [insights] { insights->cancel(); };
  const auto scan = [flow = dashboard->checkFlow] { flow->startInsightScan(); };
  return detailPage(
      *insights,
      {.ready = InsightReadyCard{section, copy, scan,
                                 dashboard->models.ongoingWork->obstacleText(FileWork::check, copy)},
       .scanning = OperationProgressView{copy.text("저장 공간 분석 중…", "Scanning storage insights…"), copy,
                                         stop, *insights->scannedPlace},
       .found = [&] { return foundFiles(dashboard, section, copy); },
       .onStop = stop,
       .comparedFile = *insights->comparedFile},
      *dashboard, copy);
}
