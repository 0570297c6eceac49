#include "CleanerCore/Trash/ManualTrashLedgerRecorder.h"

#include "foundation/Log.h"

namespace {

void logFailure(const std::expected<void, ManualTrashLedgerStoreError>& outcome, const char* operation) {
  if (outcome) return;
  const bool isOurs = outcome.error().kind != ManualTrashLedgerStoreError::failed;
  Log("ManualTrashLedger")
      .error(std::string("직접 옮긴 것 장부를 ") + (isOurs ? "고치지" : "쓰지") + " 못했다(" + operation
             + "): " + outcome.error().text());
}

}  // namespace

void ManualTrashLedgerRecorder::recordMoves(const CleanResult& result, CleanupAuditSource source,
                                            Date movedAt) const {
  const auto added = ManualTrashLedger::entries(result.cleanedItems, source, movedAt);
  if (added.empty()) return;
  logFailure(
      store_.update([&](auto ledger) { return ManualTrashLedger::appending(added, std::move(ledger)); }),
      "record");
}

void ManualTrashLedgerRecorder::forget(const std::vector<TrashItem>& gone) const {
  if (gone.empty()) return;
  logFailure(store_.update([&](auto ledger) { return ManualTrashLedger::removing(gone, std::move(ledger)); }),
             "forget");
}

void ManualTrashLedgerRecorder::beginPurge(const std::vector<TrashItem>& items) const {
  logFailure(
      store_.update([&](auto ledger) { return ManualTrashLedger::beginningPurge(items, std::move(ledger)); }),
      "begin purge");
}

void ManualTrashLedgerRecorder::settlePurge(const TrashPurgeResult& result) const {
  logFailure(store_.update([&](auto ledger) {
    for (const auto& gone : {result.purged, result.leftAlone})
      ledger = ManualTrashLedger::removing(gone, std::move(ledger));
    ledger = ManualTrashLedger::replacingRemains(result.failed, std::move(ledger));
    return ManualTrashLedger::beginningPurge({}, std::move(ledger));
  }),
             "purge");
}
