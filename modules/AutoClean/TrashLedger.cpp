#include "AutoClean/TrashLedger.h"

#include "CleanerCore/Trash/TrashContentsMeasurer.h"

std::vector<TrashLedgerEntry> TrashLedger::dueEntries(const std::vector<TrashLedgerEntry>& ledger, Date now) {
  std::vector<TrashLedgerEntry> due;
  for (const TrashLedgerEntry& entry : ledger)
    if (!entry.isLeftToUser && now - entry.trashedAt >= AutoCleanConfig::trashRetention) due.push_back(entry);
  return due;
}

std::vector<TrashLedgerEntry> TrashLedger::handedToUser(std::vector<TrashLedgerEntry> ledger) {
  for (TrashLedgerEntry& entry : ledger) entry.isLeftToUser = true;
  return ledger;
}

std::vector<TrashLedgerEntry> TrashLedger::pruned(std::vector<TrashLedgerEntry> ledger) {
  std::erase_if(ledger, [](const TrashLedgerEntry& entry) {
    return entry.isLeftToUser && presence(entry) == TrashItemPresence::gone;
  });
  return ledger;
}

TrashItemPresence TrashLedger::presence(const TrashLedgerEntry& entry) {
  return TrashContentsMeasurer::presence({{Path(entry.trashPath), entry.identity}}).begin()->second;
}
