#include "TidewellUI/Dashboard/MacTrashMoves.h"

#include <algorithm>

#include "TidewellUI/Check/MacCheckAfterMoveView.h"
#include "TidewellUI/Dashboard/MacMoveConfirmationText.h"
#include "TidewellUI/Session/StoredCopy.h"
#include "foundation/FileStatus.h"
#include "views/Accessibility.h"

namespace {

MacTrashBatchPresence presenceOf(const std::vector<CleanedItem>& batch) {
  const auto isThere = [](const Path& path) { return FileStatus::of(path).has_value(); };
  if (batch.empty()) return MacTrashBatchPresence::unknown;
  bool isTrashThere = true;
  for (const CleanedItem& item : batch) {
    if (isThere(*item.destinationURL)) return MacTrashBatchPresence::inTrash;
    isTrashThere = isTrashThere && isThere(item.destinationURL->parent());
  }
  return isTrashThere ? MacTrashBatchPresence::leftTrash : MacTrashBatchPresence::unknown;
}

}  // namespace

MacTrashMoves::MacTrashMoves(MacCleanerDashboardDependencies models, std::shared_ptr<MacDashboardState> state)
    : models_(std::move(models)), state_(std::move(state)) {
  const auto& cleaner = models_.cleanerViewModel;
  observations_.push_back(
      cleaner->phase.observe([this](auto before, auto now) { handlePhase(before, now); }));
  observations_.push_back(cleaner->lastCleanResult.observe([this](const auto&, const auto& now) {
    if (!now) state_->trashFollowUp = std::nullopt;
  }));
}

void MacTrashMoves::moveCheckSelectionToTrash(const MacCheckFindings& findings) {
  const CleanerViewModel& cleaner = *models_.cleanerViewModel;
  requestMoveToTrash(cleaner.selectionSnapshot(findings.checkedCandidateIDs(*cleaner.selectedIDs)));
}

void MacTrashMoves::requestMoveToTrash(const CleanerViewModel::SelectionSnapshot& snapshot) {
  const CleanerViewModel& cleaner = *models_.cleanerViewModel;
  // What goes as a duplicate relies on the copy that stays, and that could be among these.
  const bool isBusy =
      cleaner.isBusy() || models_.insightsViewModel->isMoving() || models_.trash->isRunInProgress();
  if (snapshot.ids.empty() || isBusy) return;
  state_->pendingCleanMessage = moveConfirmationText(cleaner.selectedCandidates(snapshot), **cleaner.report,
                                                     storedCopy(Settings::standard()));
  state_->pendingCleanSelection = snapshot;
}

void MacTrashMoves::performConfirmedMove() {
  const auto snapshot = *state_->pendingCleanSelection;
  cancelMove();
  if (!snapshot || models_.trash->isRunInProgress()) return;
  CleanerViewModel& cleaner = *models_.cleanerViewModel;
  state_->cleanBatchBaselineItems =
      *cleaner.lastCleanResult ? (*cleaner.lastCleanResult)->cleanedItems : std::vector<CleanedItem>();
  const TidewellCopy copy = storedCopy(Settings::standard());
  cleaner.clean(
      CleaningMode::moveToTrash, *snapshot,
      {.failure = copy.cleanPartialFailureMessage(),
       .cancel = copy.cleanCancelledMessage(),
       .busy = copy.text("다른 작업이 진행 중이라 옮기지 않았어요. 끝난 뒤 다시 눌러 주세요.",
                         "Nothing was moved because another task was running. Try again when it finishes."),
       .empty = copy.text("확인한 항목이 더는 목록에 없어 옮기지 않았어요.",
                          "Nothing was moved because the items you confirmed are no longer in the list."),
       .stale = copy.text(
           "점검 결과가 바뀌어 옮기지 않았어요. 바뀐 결과를 보고 다시 눌러 주세요.",
           "Nothing was moved because the check results changed. Review the new results and try again."),
       .failureByCause = copy.cleanFailureMessagesByCause()});
}

void MacTrashMoves::cancelMove() {
  state_->pendingCleanSelection = std::nullopt;
}

std::set<std::string> MacTrashMoves::restorableFollowUpIDs() const {
  std::set<std::string> ids;
  if (!*state_->trashFollowUp) return ids;
  for (const CleanedItem& item :
       (*state_->trashFollowUp)->batchItems(*models_.cleanerViewModel->lastCleanResult))
    if (item.isRestoreAuthorized()) ids.insert(item.candidate.id);
  return ids;
}

void MacTrashMoves::restoreFollowUpItems() {
  restoreCleanedItems(restorableFollowUpIDs());
}

void MacTrashMoves::restoreCleanedItems(const std::set<std::string>& ids) {
  if (ids.empty() || models_.trash->isRunInProgress()) return;
  const TidewellCopy copy = storedCopy(Settings::standard());
  models_.cleanerViewModel->restore(
      ids, {.failure = copy.restorePartialFailureMessage(), .cancel = copy.restoreCancelledMessage()});
}

void MacTrashMoves::finishAfterMove() {
  if (models_.cleanerViewModel->isBusy() || models_.trash->isRunInProgress()) return;
  state_->trashFollowUp = std::nullopt;
  models_.cleanerViewModel->resetKeepingLastResults();
}

void MacTrashMoves::handlePhase(CleanerViewModel::Phase before, CleanerViewModel::Phase now) {
  using Phase = CleanerViewModel::Phase;
  const CleanerViewModel& cleaner = *models_.cleanerViewModel;
  if (before == Phase::cleaning && now == Phase::finished && *cleaner.lastCleanResult)
    followUp(**cleaner.lastCleanResult);
  if (before == Phase::restoring && now == Phase::finished && *cleaner.lastRestoreResult)
    handleRestored(**cleaner.lastRestoreResult);
  if (before == Phase::cleaning || before == Phase::restoring) models_.systemData->markAsOutdated();
}

void MacTrashMoves::followUp(const CleanResult& result) {
  const TidewellCopy copy = storedCopy(Settings::standard());
  const auto followUp = MacTrashFollowUp::of(result, state_->cleanBatchBaselineItems);
  if (!followUp) {
    if (result.failedItems.empty()) announce(copy.movedToTrashTitle());
    return;
  }
  state_->trashFollowUp = followUp;
  models_.coordinator->closeCheckDetail();
  noteUsedBytesAtMove(followUp->id);
  announce(movedToTrashAnnouncement(*followUp, state_->knownDiskSnapshot(), copy));
}

void MacTrashMoves::noteUsedBytesAtMove(const Uuid& followUpID) {
  readingDiskAtMove_.start(DiskCapacitySnapshot::read, [this, followUpID](DiskCapacitySnapshot disk) {
    const auto used = disk.usedBytes();
    if (!used) return;
    if (*state_->trashFollowUp) state_->trashFollowUp.edit()->noteUsedBytesAtMove(*used, followUpID);
    state_->diskSnapshot = std::move(disk);
  });
}

void MacTrashMoves::lookAtBatch() {
  if (!*state_->trashFollowUp) return;
  struct Look {
    DiskCapacitySnapshot disk;
    MacTrashBatchPresence presence;
  };
  lookingAtBatch_.start(
      [batch = (*state_->trashFollowUp)->batch] {
        return Look{DiskCapacitySnapshot::read(), presenceOf(batch)};
      },
      [this, id = (*state_->trashFollowUp)->id](Look look) {
        const auto used = look.disk.usedBytes();
        if (*state_->trashFollowUp) state_->trashFollowUp.edit()->update(used, look.presence, id);
        if (used) state_->diskSnapshot = std::move(look.disk);
      });
}

void MacTrashMoves::handleRestored(const RestoreResult& result) {
  if (!result.failedItems.empty() || result.wasCancelled) return;
  if (*state_->trashFollowUp) {
    const auto& batch = (*state_->trashFollowUp)->batch;
    std::set<MacCheckBundle> returned;
    bool isOfBatch = false;
    for (const RestoredCleanedItem& restored : result.restoredItems) {
      if (std::ranges::find(batch, restored.cleanedItem) == batch.end()) continue;
      isOfBatch = true;
      if (const auto bundle = checkBundle(restored.cleanedItem.candidate)) returned.insert(*bundle);
    }
    if (isOfBatch) state_->trashFollowUp = std::nullopt;
    pointTo(std::move(returned));
  }
  announce(storedCopy(Settings::standard()).restoreCompleteTitle());
}

void MacTrashMoves::pointTo(std::set<MacCheckBundle> returnedBundles) {
  state_->returnedBundles = std::move(returnedBundles);
  pointing_.cancel();
  pointing_ = [](std::weak_ptr<MacDashboardState> state) -> Task {
    if (!co_await Task::sleep(2)) co_return;
    if (const auto it = state.lock()) it->returnedBundles = {};
  }(state_);
}
