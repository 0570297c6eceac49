#include "TidewellUI/Dashboard/MacTrashMoves.h"

#include "TidewellUI/Check/MacCheckAfterMoveView.h"
#include "TidewellUI/Dashboard/MacMoveConfirmationText.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/LatestOutcome.h"
#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/Session/StoredCopy.h"
#include "views/Accessibility.h"

MacTrashMoves::MacTrashMoves(MacCleanerDashboardDependencies models, std::shared_ptr<MacDashboardState> state)
    : models_(std::move(models)), state_(std::move(state)) {
  using Phase = ManualCleanupModel::Phase;
  observations_.push_back(models_.cleanerViewModel->phase.observe([this](Phase before, Phase now) {
    if (now == Phase::restoring) returning_ = batch();
    if (before == Phase::cleaning && (now == Phase::finished || now == Phase::ready)) followUp();
    if (before == Phase::restoring) handleRestored();
  }));
  observations_.push_back(models_.latestOutcome->outcome.observe([this](const auto&, const auto& now) {
    // At once, since the page says by how much it has grown.
    if (const auto* outcome = std::get_if<MacTrashPurgeOutcome>(&now))
      state_->diskSnapshot = outcome->diskAfter;
  }));
}

void MacTrashMoves::requestMoveToTrash(const MacCheckCandidates& shown) {
  auto selection = models_.cleanerViewModel->selectionSnapshot(shown);
  if (selection.candidates.empty()) return;
  if (models_.ongoingWork->obstacle(FileWork::move))
    return models_.cleanerViewModel->refuse(OutcomeRefusal::busy);
  state_->pendingCleanMessage =
      moveConfirmationText(selection.candidates, *selection.report, storedCopy(Settings::standard()));
  state_->pendingCleanSelection = std::move(selection);
}

void MacTrashMoves::performConfirmedMove() {
  const auto snapshot = std::exchange(state_->pendingCleanSelection.edit(), std::nullopt);
  if (snapshot) models_.cleanerViewModel->clean(CleaningMode::moveToTrash, *snapshot);
}

void MacTrashMoves::cancelMove() {
  state_->pendingCleanSelection = std::nullopt;
}

const MacTrashBatch::Shared& MacTrashMoves::batch() const {
  return (*models_.cleanerViewModel->moves)->latest();
}

void MacTrashMoves::restoreFollowUpItems() {
  models_.cleanerViewModel->restore(MacTrashBatch::itemsOf(batch()));
}

void MacTrashMoves::finishAfterMove() {
  if (models_.ongoingWork->obstacle(FileWork::check)) return;
  state_->trashFollowUp = std::nullopt;
  models_.cleanerViewModel->resetKeepingLastResults();
}

void MacTrashMoves::followUp() {
  if (batch()->items.empty()) return;
  const MacTrashFollowUp followUp;
  state_->trashFollowUp = followUp;
  models_.coordinator->closeCheckDetail();
  models_.latestOutcome->showOn(*models_.coordinator->checkDetail);
  noteUsedBytesAtMove(followUp.id);
  announce(movedToTrashAnnouncement(*batch(), state_->knownDiskSnapshot(), storedCopy(Settings::standard())));
}

void MacTrashMoves::noteUsedBytesAtMove(const Uuid& followUpID) {
  readingDiskAtMove_.start(DiskCapacitySnapshot::read, [this, followUpID](DiskCapacitySnapshot disk) {
    const auto used = disk.usedBytes();
    if (!used) return;
    if (*state_->trashFollowUp && (*state_->trashFollowUp)->id == followUpID)
      state_->trashFollowUp.edit()->usedBytesAtMove = used;
    state_->diskSnapshot = std::move(disk);
  });
}

void MacTrashMoves::handleRestored() {
  const auto returned = std::exchange(returning_, nullptr);
  if (*state_->trashFollowUp && returned && !returned->items.empty() && batch()->items.empty()) {
    state_->trashFollowUp = std::nullopt;
    std::set<MacCheckBundle> bundles;
    for (const CleanedItem& item : returned->items)
      if (const auto bundle = checkBundle(item.candidate)) bundles.insert(*bundle);
    pointTo(std::move(bundles));
  }
}

void MacTrashMoves::pointTo(std::set<MacCheckBundle> returnedBundles) {
  state_->returnedBundles = std::move(returnedBundles);
  pointing_.cancel();
  pointing_ = [](std::weak_ptr<MacDashboardState> state) -> Task {
    if (!co_await Task::sleep(2)) co_return;
    if (const auto it = state.lock()) it->returnedBundles = {};
  }(state_);
}
