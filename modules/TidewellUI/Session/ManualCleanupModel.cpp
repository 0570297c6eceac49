#include "TidewellUI/Session/ManualCleanupModel.h"

#include <algorithm>

#include "TidewellUI/Session/RestorableMoves.h"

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
  return {.runtime = runtime_, .recorder = history_->recorder(source)};
}

void ManualCleanupModel::forgetRestoreOutcome() {
  if (std::holds_alternative<RestoreOutcome>(*outcome)) outcome = std::monostate();
}

void ManualCleanupModel::reset() {
  resetKeepingLastResults();
  lastCleanResult = std::nullopt;
  lastRestoreResult = std::nullopt;
  lastMovedBatch = MacTrashBatch::of({});
  restoreScope_ = std::nullopt;
}

void ManualCleanupModel::resetKeepingLastResults() {
  stopRun();
  ++runNumber_;  // Its result counts no more.
  begin(Phase::idle);
  lastScanWasCancelled = false;
  forgetFindings();
}

// What can be put back

std::vector<CleanedItem> ManualCleanupModel::restorableItems(const std::set<std::string>& ids) const {
  std::vector<CleanedItem> items;
  if (!*lastCleanResult) return items;
  std::ranges::copy_if(
      (*lastCleanResult)->cleanedItems, std::back_inserter(items),
      [&](const CleanedItem& item) { return item.isRestoreAuthorized() && ids.contains(item.candidate.id); });
  return items;
}

void ManualCleanupModel::noteMoved(GuardedCleanup::Cleaned moved, const CleanupScope& scope) {
  lastMovedBatch = std::move(moved.batch);
  auto [restorable, restoreScope] =
      RestorableMoves::adding(*lastCleanResult, restoreScope_, std::move(moved.result), scope);
  lastCleanResult = std::move(restorable);
  restoreScope_ = std::move(restoreScope);
}

void ManualCleanupModel::noteRestored(const RestoreResult& result) {
  if (result.restoredItems.empty() || !*lastCleanResult) return;
  lastCleanResult = removingRestored(**lastCleanResult, result);
  if (!*lastCleanResult) restoreScope_ = std::nullopt;
}
