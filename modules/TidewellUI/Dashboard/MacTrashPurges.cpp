#include "TidewellUI/Dashboard/MacTrashPurges.h"

#include <algorithm>
#include <unordered_set>

#include "TidewellUI/AutoClean/MacAutoCleanSettingsModel.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/CleanupHistory.h"
#include "TidewellUI/Session/LatestOutcome.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/Trash/MacPermanentDeleteConfirmation.h"
#include "TidewellUI/Trash/MacTrashModel.h"
#include "desktop/Window.h"

namespace {

/// Whether one of the things is a folder that the daily cleanup moved there, with more in it than output.
bool mayHoldOwnFiles(const MacTrashPurgeRequest& request, const std::vector<TrashLedgerEntry>& ledger) {
  std::unordered_set<std::string> mixed;
  for (const TrashLedgerEntry& entry : ledger)
    if (!entry.isOnlyOutput) mixed.insert(entry.trashItem().key());
  return !mixed.empty() && std::ranges::any_of(*request.items, [&](const TrashItem& item) {
    return mixed.contains(item.key());
  });
}

}  // namespace

MacTrashPurges::MacTrashPurges(MacCleanerDashboardDependencies models,
                               std::shared_ptr<MacDashboardState> state)
    : models_(std::move(models)), state_(std::move(state)) {
  observations_.push_back(models_.latestOutcome->outcome.observe([this](const auto&, const auto& now) {
    if (const auto* outcome = std::get_if<MacTrashPurgeOutcome>(&now)) handleEnd(*outcome);
  }));
  observations_.push_back(models_.trash->list.observe([this](auto&, auto&) { tidySelection(); }));
  const auto handOn = [this](const auto&, const auto&) { handOnMoves(); };
  observations_.push_back(models_.cleanerViewModel->moves.observe(handOn));
  observations_.push_back(models_.insightsViewModel->moves.observe(handOn));
}

void MacTrashPurges::confirm(std::optional<MacTrashPurgeRequest> request, const TidewellLook& look,
                             std::function<void(const MacTrashPurgeRequest&)> onConfirm) {
  if (!request || models_.ongoingWork->obstacle(FileWork::purge)) return;
  const TidewellCopy copy = {look.language};
  auto question = MacPermanentDeleteConfirmation::of(*request, copy);
  if (models_.autoClean && mayHoldOwnFiles(*request, models_.autoClean->state->ledger))
    question.message += "\n\n"
                        + copy.text("자동 비우기가 옮긴 폴더에는 직접 넣은 파일이 있을 수 있어요.",
                                    "Folders that automatic cleanup moved there may hold files of yours.");
  question.present(Window::key(), look,
                   [trash = models_.trash, request = *request, onConfirm = std::move(onConfirm)] {
                     if (onConfirm) onConfirm(request);
                     trash->startPurge(request);
                   });
}

void MacTrashPurges::confirmBatch(const TidewellLook& look) {
  const auto noteStart = [state = state_](const MacTrashPurgeRequest& request) {
    if (*state->trashFollowUp) state->trashFollowUp.edit()->purgeRequestID = request.id;
  };
  const MacTrashBatch::Shared batch = (*models_.cleanerViewModel->moves)->latest();
  puttingTogether_.start([batch] { return MacTrashModel::purgeRequest(*batch); },
                         [=, this](std::optional<MacTrashPurgeRequest> request) {
                           confirm(std::move(request), look, noteStart);
                         });
}

void MacTrashPurges::handOnMoves() {
  models_.trash->take({{MacTrashMoveOrigin::cleanup, (*models_.cleanerViewModel->moves)->batches},
                       {MacTrashMoveOrigin::insights, (*models_.insightsViewModel->moves)->batches}});
}

void MacTrashPurges::handleEnd(const MacTrashPurgeOutcome& outcome) {
  if (*state_->trashFollowUp) state_->trashFollowUp.edit()->purgeOutcome = outcome;
  models_.history->load();
}

void MacTrashPurges::tidySelection() {
  if (state_->trashSelectedRowIDs->empty()) return;
  std::set<std::string> selected;
  for (const MacTrashListRow& row : (*models_.trash->list)->thisRunRows)
    if (canBePutBack(row.state) && state_->trashSelectedRowIDs->contains(row.id)) selected.insert(row.id);
  state_->trashSelectedRowIDs = std::move(selected);
}
