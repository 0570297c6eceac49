#include "CleanerCore/Trash/ManualTrashLedgerRecorder.h"

#include "foundation/Log.h"
#include "foundation/SilentFolders.h"
#include "foundation/Trash.h"

namespace {

bool isWritten(const std::expected<void, ManualTrashLedgerStoreError>& outcome, const char* operation) {
  if (outcome) return true;
  const bool isOurs = outcome.error().kind != ManualTrashLedgerStoreError::failed;
  Log("ManualTrashLedger")
      .error(std::string("직접 옮긴 것 장부를 ") + (isOurs ? "고치지" : "쓰지") + " 못했다(" + operation
             + "): " + outcome.error().text());
  return false;
}

}  // namespace

bool ManualTrashLedgerRecorder::recordMoves(const CleanResult& result, CleanupAuditSource source,
                                            Date movedAt) const {
  const auto added = ManualTrashLedger::entries(result.cleanedItems, source, movedAt);
  if (added.empty()) return true;
  return isWritten(
      store_.update([&](auto ledger) { return ManualTrashLedger::appending(added, std::move(ledger)); }),
      "record");
}

bool ManualTrashLedgerRecorder::forget(const std::vector<TrashItem>& gone) const {
  if (gone.empty()) return true;
  return isWritten(
      store_.update([&](auto ledger) { return ManualTrashLedger::removing(gone, std::move(ledger)); }),
      "forget");
}

bool ManualTrashLedgerRecorder::settlePurge(const TrashPurgeResult& result) const {
  return isWritten(store_.update([&](auto ledger) {
    return ManualTrashLedger::replacingRemains(result.failed,
                                               ManualTrashLedger::removing(result.purged, std::move(ledger)));
  }),
                   "purge");
}

void ManualTrashLedgerRecorder::mendNotes() const {
  constexpr double recently = 24 * 60 * 60;
  for (const ManualTrashLedgerEntry& entry : store_.load().value_or(ManualTrashLedger::Entries()))
    if (Date::now() - entry.movedAt < recently && doesAnswer(Path(entry.trashPath)))
      Trash(Path(entry.trashPath).parent()).mendNote(Path(entry.trashPath), Path(entry.originalPath));
}
