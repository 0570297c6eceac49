#include "CleanerCore/Trash/ManualTrashLedgerRecorder.h"

#include "CleanerCore/Trash/TrashLook.h"
#include "foundation/Log.h"
#include "foundation/Trash.h"

namespace {

/// A ledger that can't be read counts as written: nobody would ever write into it, and work that waits for it
/// would never be settled.
bool isWritten(const std::expected<void, ManualTrashLedgerStoreError>& outcome, const char* operation) {
  if (outcome) return true;
  const bool isOurs = outcome.error().kind != ManualTrashLedgerStoreError::failed;
  Log("ManualTrashLedger")
      .error(std::string("직접 옮긴 것 장부를 ") + (isOurs ? "고치지" : "쓰지") + " 못했다(" + operation
             + "): " + outcome.error().text());
  return outcome.error().kind == ManualTrashLedgerStoreError::unreadableFileInPlace;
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
  constexpr double recently = 30 * 24 * 60 * 60;  // File managers keep things for as long.
  TrashLook look;
  for (const ManualTrashLedgerEntry& entry : store_.load().value_or(ManualTrashLedger::Entries())) {
    if (Date::now() - entry.movedAt >= recently) continue;
    // Another program may have put something else there under the same name.
    if (const TrashItem item = entry.trashItem(); isInTrash(look.at(item)))
      Trash(item.url.parent()).mendNote(item.url, *item.originalURL);
  }
}
