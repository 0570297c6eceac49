#include "TidewellUI/Session/ManualCleanupModel.h"

#include <algorithm>

#include "TidewellUI/Session/AuditEntryList.h"
#include "TidewellUI/Session/RestorableMoves.h"

ManualCleanupModel::ManualCleanupModel(TidewellRuntimeDependencies runtime, CleanupAuditStore auditStore,
                                       std::optional<ManualTrashLedgerRecorder> trashLedger,
                                       MacAutoCleanRunGuard guard)
    : runGuard(std::move(guard)),
      runtime_(std::move(runtime)),
      auditStore_(std::move(auditStore)),
      trashLedger_(std::move(trashLedger)) {
  loadAuditLog();
}

ManualCleanupModel::~ManualCleanupModel() {
  run_.cancel();
}

void ManualCleanupModel::begin(Phase begun) {
  phase = begun;
  noticeMessage = std::nullopt;
  errorMessage = std::nullopt;
  lastAuditWriteFailed = false;
  manualRecordNoticeOrder = nextManualRecordNoticeOrder();
}

GuardedCleanup ManualCleanupModel::guardedCleanup(CleanupAuditSource source) const {
  return {.runtime = runtime_, .recorder = {auditStore_, trashLedger_, source}};
}

void ManualCleanupModel::reset() {
  resetKeepingLastResults();
  lastCleanResult = std::nullopt;
  lastRestoreResult = std::nullopt;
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

void ManualCleanupModel::noteMoved(const CleanResult& result, const CleanupScope& scope) {
  auto [restorable, restoreScope] = RestorableMoves::adding(*lastCleanResult, restoreScope_, result, scope);
  lastCleanResult = std::move(restorable);
  restoreScope_ = std::move(restoreScope);
}

void ManualCleanupModel::noteRestored(const RestoreResult& result) {
  if (result.restoredItems.empty() || !*lastCleanResult) return;
  lastCleanResult = removingRestored(**lastCleanResult, result);
  if (!*lastCleanResult) restoreScope_ = std::nullopt;
}

// The history

void ManualCleanupModel::loadAuditLog() {
  struct Loaded {
    std::vector<CleanupAuditEntry> entries;
    bool isDamaged = false;
  };
  loadingAuditLog_.start(
      [recorder = guardedCleanup({}).recorder] {
        recorder.settleUnfinished();
        const CleanupAuditStore& store = recorder.auditStore;
        Loaded loaded = {store.loadEntries()};
        loaded.isDamaged = loaded.entries.empty() && store.isDamaged();
        return loaded;
      },
      [this](Loaded loaded) {
        loaded.entries.insert(loaded.entries.end(), auditEntries->begin(), auditEntries->end());
        auditEntries = mergedAuditEntries(loaded.entries);
        isAuditLogDamaged = loaded.isDamaged;
        isAuditLogLoaded = true;
      });
}

void ManualCleanupModel::apply(const ManualTrashAuditWrite& record) {
  if (!record.persistedEntries) {
    lastAuditWriteFailed = true;
    return;
  }
  auditEntries = auditEntriesAdding(*record.persistedEntries, *auditEntries, record.entry);
  isAuditLogLoaded = true;
}
