#include "TidewellUI/Dashboard/MacTrashPurges.h"

#include <fmt/ranges.h>

#include "CleanerCore/Trash/TrashedItemPurger.h"
#include "TidewellUI/Session/StoredCopy.h"
#include "TidewellUI/Trash/MacPermanentDeleteConfirmation.h"
#include "TidewellUI/Trash/MacTrashResultLines.h"
#include "TidewellUI/Trash/MacTrashTexts.h"
#include "desktop/Window.h"
#include "views/Accessibility.h"

MacTrashPurges::MacTrashPurges(MacCleanerDashboardDependencies models,
                               std::shared_ptr<MacDashboardState> state)
    : models_(std::move(models)), state_(std::move(state)) {
  observations_.push_back(
      models_.trash->purge.observe([this](const auto&, const auto& now) { handleProgress(now); }));
  observations_.push_back(state_->trashFollowUp.observe([this](const auto& before, const auto& now) {
    if (now && (!before || before->id != now->id)) checkTrashAfterMove();
  }));
  const auto handOn = [this](const auto&, const auto&) { models_.trash->take(movesOfThisRun()); };
  observations_.push_back(models_.cleanerViewModel->moves.observe(handOn));
  observations_.push_back(models_.insightsViewModel->moves.observe(handOn));
}

void MacTrashPurges::confirm(std::optional<MacTrashPurgeRequest> request, const TidewellLook& look,
                             std::function<void(const MacTrashPurgeRequest&)> onConfirm) {
  if (!request || models_.ongoingWork->obstacle(FileWork::purge)) return;
  const TidewellCopy copy = {look.language};
  MacPermanentDeleteConfirmation::of(*request, copy)
      .present(Window::key(), look,
               [trash = models_.trash, request = *request, onConfirm = std::move(onConfirm)] {
                 if (onConfirm) onConfirm(request);
                 trash->startPurge(request);
               });
}

void MacTrashPurges::confirmBatch(const TidewellLook& look) {
  confirm(batchRequest(), look, [state = state_](const MacTrashPurgeRequest& request) {
    if (*state->trashFollowUp) state->trashFollowUp.edit()->notePurgeStarted(request.id);
  });
}

std::optional<MacTrashPurgeRequest> MacTrashPurges::batchRequest() const {
  return models_.trash->purgeRequest((*models_.cleanerViewModel->moves)->latest()->items);
}

void MacTrashPurges::refreshTrash() {
  if (models_.trash->isRunInProgress()) return;
  models_.trash->refresh(movesOfThisRun());
}

MacTrashMovesOfThisRun MacTrashPurges::movesOfThisRun() const {
  return {{MacTrashMoveOrigin::cleanup, (*models_.cleanerViewModel->moves)->batches},
          {MacTrashMoveOrigin::insights, (*models_.insightsViewModel->moves)->batches}};
}

void MacTrashPurges::checkTrashAfterMove() {
  checkingTrash_.start([] { return TrashedItemPurger::rootAccess().has_value(); },
                       [this, id = (*state_->trashFollowUp)->id](bool isReadable) {
                         state_->isAfterMoveTrashReadable = isReadable;
                         if (isReadable) refreshTrash();
                         state_->afterMoveTrashCheckedFollowUpID = id;
                       });
}

void MacTrashPurges::handleProgress(const MacTrashPurgeProgress& progress) {
  if (const auto* outcome = std::get_if<MacTrashPurgeOutcome>(&progress)) handleEnd(*outcome);
  if (const auto* refusal = std::get_if<MacTrashPurgeRefusal>(&progress))
    announce(purgeRefusalText(*refusal, storedCopy(Settings::standard())));
}

void MacTrashPurges::handleEnd(const MacTrashPurgeOutcome& outcome) {
  if (*state_->trashFollowUp) state_->trashFollowUp.edit()->notePurgeFinished(outcome);
  models_.history->load();
  const auto lines = MacTrashResultLines::of(outcome, storedCopy(Settings::standard())).lines();
  if (!lines.empty()) announce(fmt::format("{}", fmt::join(lines, " ")));
}
