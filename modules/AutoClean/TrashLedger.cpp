#include "AutoClean/TrashLedger.h"

#include <algorithm>
#include <iterator>

#include "AutoClean/PileTally.h"
#include "foundation/FolderWalk.h"

std::int64_t TrashLedger::roomIn(const std::vector<TrashLedgerEntry>& ledger) {
  return maximumEntryCount - std::ranges::count(ledger, false, &TrashLedgerEntry::isLeftToUser);
}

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

void TrashLedger::letGo(AutoCleanState& state, const std::function<bool(const TrashLedgerEntry&)>& hasLeft) {
  const auto left = std::ranges::stable_partition(state.ledger, std::not_fn(hasLeft));
  std::ranges::move(left, std::back_inserter(state.takenBack));
  state.ledger.erase(left.begin(), left.end());
  if (std::ssize(state.takenBack) <= maximumEntryCount) return;
  std::ranges::stable_partition(state.takenBack, std::not_fn(mayBeBack));
  state.takenBack.erase(state.takenBack.begin(), state.takenBack.end() - maximumEntryCount);
}

AutoCleanState TrashLedger::followingUser(AutoCleanState state) {
  TrashLook look;
  letGo(state, [&](const TrashLedgerEntry& entry) { return hasLeftTrash(look.at(entry.trashItem())); });
  return state;
}

bool TrashLedger::wasTakenBack(const AutoCleanTarget& target, const AutoCleanState& state) {
  // Disks may date a folder anew when it moves, and give it another number. What is built again has newer
  // files.
  const auto isTarget = [&](const TrashLedgerEntry& entry) {
    const bool isKnown = target.candidate.url.bytes() == entry.originalPath
                         || target.candidate.resourceIdentity == entry.identity;
    return isKnown && target.contentModified <= entry.trashedAt;
  };
  // It may still seem to be in the Trash, as when people copied it out.
  return std::ranges::any_of(state.takenBack, isTarget) || std::ranges::any_of(state.ledger, isTarget);
}

bool TrashLedger::mayBeBack(const TrashLedgerEntry& entry) {
  auto walk = FolderWalk::of(Path(entry.originalPath));
  if (!walk) return false;
  for (const FolderWalk::Entry& item : *walk)
    if (item.status().isFile() && item.status().modified > entry.trashedAt) return false;
  return true;
}

TrashedState TrashLedger::stateOf(const TrashLedgerEntry& entry) {
  return TrashLook().at(entry.trashItem());
}

bool TrashLedger::wasUsedSince(const TrashLedgerEntry& entry) {
  const PileTally tally = PileTally::measure(Path(entry.trashPath));
  return std::max(tally.latestArrival, tally.newestModification) > entry.trashedAt;
}
