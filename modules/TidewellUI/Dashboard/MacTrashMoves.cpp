#include "TidewellUI/Dashboard/MacTrashMoves.h"

#include "TidewellUI/Check/MacCheckAfterMoveView.h"
#include "TidewellUI/Dashboard/MacMoveConfirmationText.h"
#include "TidewellUI/Session/StoredCopy.h"
#include "views/Accessibility.h"

MacTrashMoves::MacTrashMoves(MacCleanerDashboardDependencies models, std::shared_ptr<MacDashboardState> state)
    : models_(std::move(models)), state_(std::move(state)) {
  const auto look = [this](const auto&, const auto&) { lookAtBatch(); };
  observations_.push_back(
      models_.cleanerViewModel->phase.observe([this](auto before, auto now) { handlePhase(before, now); }));
  observations_.push_back(models_.insightsViewModel->lastRestoreResult.observe(look));
  observations_.push_back(models_.trash->purge.observe([this](const auto&, const auto& now) {
    if (std::holds_alternative<MacTrashPurgeOutcome>(now)) lookAtBatch();
  }));
}

void MacTrashMoves::moveCheckSelectionToTrash(const MacCheckFindings& findings) {
  const CleanerViewModel& cleaner = *models_.cleanerViewModel;
  requestMoveToTrash(cleaner.selectionSnapshot(findings.checkedCandidateIDs(*cleaner.selectedIDs)));
}

void MacTrashMoves::requestMoveToTrash(const CleanerViewModel::SelectionSnapshot& snapshot) {
  const CleanerViewModel& cleaner = *models_.cleanerViewModel;
  if (snapshot.ids.empty()) return;
  if (models_.obstacle(FileWork::move)) return refuse();
  state_->pendingCleanMessage = moveConfirmationText(cleaner.selectedCandidates(snapshot), **cleaner.report,
                                                     storedCopy(Settings::standard()));
  state_->pendingCleanSelection = snapshot;
}

void MacTrashMoves::performConfirmedMove() {
  const auto snapshot = *state_->pendingCleanSelection;
  cancelMove();
  if (!snapshot) return;
  // Something may have begun since the question came up.
  if (models_.obstacle(FileWork::move)) return refuse();
  models_.cleanerViewModel->clean(CleaningMode::moveToTrash, *snapshot);
}

void MacTrashMoves::refuse() {
  models_.cleanerViewModel->outcome = MoveOutcome::refused(OutcomeRefusal::busy);
}

void MacTrashMoves::cancelMove() {
  state_->pendingCleanSelection = std::nullopt;
}

void MacTrashMoves::restoreFollowUpItems() {
  if (!*state_->trashFollowUp) return;
  std::set<std::string> ids;
  for (const CleanedItem& item : (*state_->trashFollowUp)->batch->items) ids.insert(item.candidate.id);
  restoreCleanedItems(ids);
}

void MacTrashMoves::restoreCleanedItems(const std::set<std::string>& ids) {
  if (!models_.obstacle(FileWork::restore)) models_.cleanerViewModel->restore(ids);
}

void MacTrashMoves::finishAfterMove() {
  if (models_.obstacle(FileWork::check)) return;
  state_->trashFollowUp = std::nullopt;
  models_.cleanerViewModel->resetKeepingLastResults();
}

void MacTrashMoves::handlePhase(CleanerViewModel::Phase before, CleanerViewModel::Phase now) {
  using Phase = CleanerViewModel::Phase;
  const CleanerViewModel& cleaner = *models_.cleanerViewModel;
  const bool hasEnded = now == Phase::finished || now == Phase::ready;
  if (before == Phase::cleaning && hasEnded) followUp();
  if (before == Phase::restoring && hasEnded && *cleaner.lastRestoreResult)
    handleRestored(**cleaner.lastRestoreResult);
  if (before == Phase::cleaning || before == Phase::restoring) models_.systemData->markAsOutdated();
}

void MacTrashMoves::followUp() {
  const auto followUp = MacTrashFollowUp::of(*models_.cleanerViewModel->lastMovedBatch);
  if (!followUp) return;
  state_->trashFollowUp = followUp;
  models_.coordinator->closeCheckDetail();
  noteUsedBytesAtMove(followUp->id);
  announce(
      movedToTrashAnnouncement(*followUp, state_->knownDiskSnapshot(), storedCopy(Settings::standard())));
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

void MacTrashMoves::lookAtBatch() {
  struct Look {
    DiskCapacitySnapshot disk;
    MacTrashBatchLook batch;
  };
  lookingAtBatch_.start(
      [batch = *state_->trashFollowUp ? (*state_->trashFollowUp)->batch : nullptr] {
        Look look = {DiskCapacitySnapshot::read()};
        if (batch) look.batch = MacTrashBatchLook::at(batch);
        look.batch.usedBytes = look.disk.usedBytes();
        return look;
      },
      [this](Look look) {
        if (look.batch.inTrash != look.batch.before) models_.cleanerViewModel->forgetRestoreOutcome();
        if (*state_->trashFollowUp) state_->trashFollowUp.edit()->update(look.batch);
        if (look.batch.usedBytes) state_->diskSnapshot = std::move(look.disk);
      });
}

void MacTrashMoves::handleRestored(const RestoreResult& result) {
  std::vector<CleanedItem> restored;
  std::set<MacCheckBundle> returned;
  for (const RestoredCleanedItem& item : result.restoredItems) {
    restored.push_back(item.cleanedItem);
    if (const auto bundle = checkBundle(item.cleanedItem.candidate)) returned.insert(*bundle);
  }
  const bool isWhole = result.failedItems.empty() && !result.wasCancelled;
  if (*state_->trashFollowUp && !restored.empty()) {
    state_->trashFollowUp.edit()->noteRestored(restored);
    if ((*state_->trashFollowUp)->batch->items.empty()) {
      state_->trashFollowUp = std::nullopt;
      pointTo(std::move(returned));
    }
  }
  lookAtBatch();
  if (isWhole) announce(storedCopy(Settings::standard()).restoreCompleteTitle());
}

void MacTrashMoves::pointTo(std::set<MacCheckBundle> returnedBundles) {
  state_->returnedBundles = std::move(returnedBundles);
  pointing_.cancel();
  pointing_ = [](std::weak_ptr<MacDashboardState> state) -> Task {
    if (!co_await Task::sleep(2)) co_return;
    if (const auto it = state.lock()) it->returnedBundles = {};
  }(state_);
}
