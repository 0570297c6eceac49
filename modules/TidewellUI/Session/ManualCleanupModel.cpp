#include "TidewellUI/Session/ManualCleanupModel.h"

ManualCleanupModel::ManualCleanupModel(TidewellRuntimeDependencies runtime,
                                       std::shared_ptr<CleanupHistory> history, MacAutoCleanRunGuard guard)
    : runGuard(std::move(guard)), runtime_(std::move(runtime)), history_(std::move(history)) {}

ManualCleanupModel::~ManualCleanupModel() {
  run_.cancel();
}

void ManualCleanupModel::begin(Phase begun) {
  phase = begun;
  outcome = std::monostate();
  errorMessage = std::nullopt;
  history_->unrecorded = std::nullopt;
}

GuardedCleanup ManualCleanupModel::guardedCleanup(CleanupAuditSource source) const {
  return {.runtime = runtime_, .recorder = history_->recorder(source), .moves = *moves};
}

void ManualCleanupModel::reset() {
  resetKeepingLastResults();
  moves = std::make_shared<const RestorableMoves>();
}

void ManualCleanupModel::resetKeepingLastResults() {
  stopRun();
  ++runNumber_;  // Its result counts no more.
  begin(Phase::idle);
  lastScanWasCancelled = false;
  forgetFindings();
}

void ManualCleanupModel::take(GuardedCleanup::Done done) {
  moves = std::move(done.moves);
  outcome = std::move(done.outcome);
}

void ManualCleanupModel::lookAtTrash() {
  lookingAtTrash_.start(
      [before = *moves] {
        const auto latest = MacTrashBatch::lookedAt(before->latest());
        if (latest == before->latest()) return before;
        RestorableMoves now = *before;
        now.batches.back() = latest;
        return std::make_shared<const RestorableMoves>(std::move(now));
      },
      [this, before = *moves](std::shared_ptr<const RestorableMoves> now) {
        if (now == before || *moves != before || isMoving()) return;
        moves = std::move(now);
        // That a restore left something in the Trash is no longer true.
        const bool hasLess = (*moves)->latest()->items.size() < before->latest()->items.size();
        if (hasLess && std::holds_alternative<RestoreOutcome>(*outcome)) outcome = std::monostate();
      });
}
