#include "TidewellUI/Session/ManualCleanupModel.h"

ManualCleanupModel::ManualCleanupModel(TidewellRuntimeDependencies runtime, Shared shared,
                                       MacAutoCleanRunGuard guard)
    : runGuard(std::move(guard)), runtime_(std::move(runtime)), shared_(std::move(shared)) {}

ManualCleanupModel::~ManualCleanupModel() {
  run_.cancel();
}

void ManualCleanupModel::enter(Phase entered) {
  const auto work = [&]() -> std::optional<FileWork> {
    switch (entered) {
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
  }();
  phase = entered;
  token_ = work ? shared_.ongoingWork->begin(*work) : nullptr;
}

void ManualCleanupModel::begin(Phase begun) {
  enter(begun);
  outcome = std::monostate();
  errorMessage = std::nullopt;
  shared_.history->unrecorded = std::nullopt;
}

bool ManualCleanupModel::canRestore(const std::vector<std::string>& ids) const {
  return !isMoving() && !shared_.ongoingWork->obstacle(FileWork::restore) && (*moves)->hasRestorable(ids);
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
