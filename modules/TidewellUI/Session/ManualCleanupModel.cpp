/*
 * Drives the phases that scans, moves and undos share. `begin` opens the outcome that people read,
 * and `enter` sets the phase and holds the token that tells others of the work. A run's result
 * counts only while its number is the current one, and looks at the Trash bring `moves` up to date
 * in between.
 */
#include "TidewellUI/Session/ManualCleanupModel.h"

namespace {

std::optional<FileWork> workIn(ManualCleanupModel::Phase phase) {
  using Phase = ManualCleanupModel::Phase;
  switch (phase) {
    case Phase::scanning:
      return FileWork::check;
    case Phase::cleaning:
      return FileWork::move;
    case Phase::restoring:
      return FileWork::restore;
    case Phase::idle:
    case Phase::ready:
    case Phase::finished:
      break;
  }
  return std::nullopt;
}

}  // namespace

ManualCleanupModel::ManualCleanupModel(TidewellRuntimeDependencies runtime, Shared shared,
                                       MacAutoCleanRunGuard guard)
    : runGuard(std::move(guard)), runtime_(std::move(runtime)), shared_(std::move(shared)) {}

ManualCleanupModel::~ManualCleanupModel() {
  run_.cancel();
}

std::optional<std::string> ManualCleanupModel::runNote(const TidewellCopy& copy) const {
  if (*isStopping_) return copy.text("멈추는 중…", "Stopping…");
  return *awaitedPlace_ ? std::optional(awaitedPlaceText(**awaitedPlace_, copy)) : std::nullopt;
}

void ManualCleanupModel::stopRun() {
  run_.cancel();
  // A scan gets no note that it is stopping, only a move or undo does.
  isStopping_ = isMoving();
}

void ManualCleanupModel::enter(Phase entered) {
  const auto work = workIn(entered);
  phase = entered;
  awaitedPlace_ = std::nullopt;
  isStopping_ = false;
  // The new token is made before the old one is let go, so going from one work straight to another
  // leaves no gap.
  token_ = work ? shared_.ongoingWork->begin(*work) : nullptr;
}

void ManualCleanupModel::begin(Phase begun) {
  // `begun` must be scanning, cleaning or restoring, as the other phases have no work to
  // dereference.
  shared_.latestOutcome->begin(*workIn(begun));
  // An error that came after people last looked differs from `seenError_` and stays.
  if (*errorMessage == seenError_) errorMessage = std::nullopt;
  enter(begun);
}

void ManualCleanupModel::refuse(OutcomeRefusal why) {
  // The pair clears the earlier outcome and marks the open page, but leaves the phase and
  // `ongoingWork` alone.
  shared_.latestOutcome->begin(FileWork::move);
  shared_.latestOutcome->end(MoveOutcome::refused(why));
}

bool ManualCleanupModel::canRestore(const MacTrashBatch::Items& chosen) const {
  return !chosen.items.empty() && !isMoving() && !shared_.ongoingWork->obstacle(FileWork::restore);
}

GuardedCleanup ManualCleanupModel::guardedCleanup(CleanupAuditSource source) const {
  return {.runtime = runtime_, .recorder = shared_.history->recorder(source), .moves = *moves};
}

void ManualCleanupModel::reset() {
  resetKeepingLastResults();
  moves = std::make_shared<const RestorableMoves>();
}

void ManualCleanupModel::resetKeepingLastResults() {
  stopRun();
  // The run may still end later. History and `latestOutcome` take its result, but `apply` and its
  // news of awaited disks are dropped.
  ++runNumber_;  // Its result counts no more.
  enter(Phase::idle);
  lastScanWasCancelled = false;
  forgetFindings();
}

void ManualCleanupModel::lookAtTrash(const std::vector<TrashPurgeFailure>& remains) {
  // Collected until a look is accepted, so that one thrown away below loses nothing of them.
  remains_.insert(remains_.end(), remains.begin(), remains.end());
  lookingAtTrash_.start(
      [before = *moves, remains = remains_] {
        auto now = before->lookedAt(remains);
        return now.batches == before->batches ? before
                                              : std::make_shared<const RestorableMoves>(std::move(now));
      },
      [this, before = *moves,
       token = shared_.ongoingWork->beginLook()](std::shared_ptr<const RestorableMoves> now) {
        // A move or undo has changed `moves` or is about to, so this look is out of date.
        if (*moves != before || isMoving()) return;
        remains_.clear();
        if (now == before) return;
        // That an undo left something in the Trash, or what was in its way, is no longer true. What else it
        // said stays.
        const bool isOver =
            now->itemCount() < before->itemCount() || now->restorableCount() > before->restorableCount();
        moves = std::move(now);
        LatestOutcome& latest = *shared_.latestOutcome;
        if (undoLeftThings_ && isOver && std::holds_alternative<RestoreOutcome>(*latest.outcome))
          latest.clear();
      });
}
