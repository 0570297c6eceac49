#include "TidewellUI/Dashboard/MacInsightMoves.h"

#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Session/LatestOutcome.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/Session/StoredCopy.h"
#include "views/Accessibility.h"

MacInsightMoves::MacInsightMoves(MacCleanerDashboardDependencies models,
                                 std::shared_ptr<MacDashboardState> state)
    : models_(std::move(models)), state_(std::move(state)) {
  using Phase = ManualCleanupModel::Phase;
  phaseChanges_ = models_.insightsViewModel->phase.observe([this](Phase before, Phase now) {
    if (now == Phase::scanning) {
      cancelMove();  // What the user is asked about may have gone.
      state_->insightMoveSection = std::nullopt;
    }
    const auto* move = std::get_if<MoveOutcome>(&*models_.latestOutcome->outcome);
    if (before == Phase::cleaning && move && move->kind == OutcomeKind::done)
      announce(storedCopy(Settings::standard()).movedToTrashTitle());
  });
}

void MacInsightMoves::request(MacInsightFileSection section) {
  MacInsightsViewModel& insights = *models_.insightsViewModel;
  const InsightChoice choice = InsightChoice::of(**insights.review, section, *insights.selectedIDs);
  if (choice.count == 0) return;
  if (models_.ongoingWork->obstacle(FileWork::move)) return insights.refuse(OutcomeRefusal::busy);
  state_->pendingInsightChoice = choice;
  state_->pendingInsightSection = section;
}

void MacInsightMoves::performConfirmedMove() {
  const auto section = *state_->pendingInsightSection;
  cancelMove();
  if (!section) return;
  MacInsightsViewModel& insights = *models_.insightsViewModel;
  insights.moveSelectedToTrash(*section);
  if (insights.isMoving()) state_->insightMoveSection = section;
}

void MacInsightMoves::cancelMove() {
  state_->pendingInsightSection = std::nullopt;
}
