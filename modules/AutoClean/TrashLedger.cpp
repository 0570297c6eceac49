#include "AutoClean/TrashLedger.h"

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

std::vector<TrashLedgerEntry> TrashLedger::pruned(
    std::vector<TrashLedgerEntry> ledger, const std::function<bool(const TrashLedgerEntry&)>& mayStillExist) {
  std::erase_if(ledger, [&](const auto& entry) { return entry.isLeftToUser && !mayStillExist(entry); });
  return ledger;
}
