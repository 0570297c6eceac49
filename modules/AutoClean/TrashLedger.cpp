#include "AutoClean/TrashLedger.h"

#include <algorithm>

#include "AutoClean/ClockDrift.h"
#include "AutoClean/PileTally.h"
#include "foundation/SilentFolders.h"
#include "foundation/Trash.h"

namespace {

/// Whether `found` is the item as it was. In a home that was copied to a new disk it's another one, which
/// only its place and date tell.
bool isUnchanged(const TrashLedgerEntry& entry, const Path& place,
                 const std::optional<FileResourceIdentity>& found) {
  if (!found || found->systemNumber == entry.identity.systemNumber) return found == entry.identity;
  return place.bytes() == entry.originalPath && found->modificationDate == entry.identity.modificationDate;
}

/// Whether the item is where it was before, and nobody has worked with it there. Nothing when that place
/// gives no answer.
std::optional<bool> liesAtOldPlace(const TrashLedgerEntry& entry) {
  const Path place(entry.originalPath);
  if (!doesAnswer(place)) return std::nullopt;
  return isUnchanged(entry, place, FileResourceIdentity::of(place));
}

}  // namespace

std::vector<TrashLedgerEntry> TrashLedger::dueEntries(const std::vector<TrashLedgerEntry>& ledger, Date now) {
  std::vector<TrashLedgerEntry> due;
  for (const TrashLedgerEntry& entry : ledger)
    if (!entry.isLeftToUser && now - entry.countingDate() >= AutoCleanConfig::trashRetention)
      due.push_back(entry);
  return due;
}

std::vector<TrashLedgerEntry> TrashLedger::handedToUser(std::vector<TrashLedgerEntry> ledger) {
  for (TrashLedgerEntry& entry : ledger) entry.isLeftToUser = true;
  return ledger;
}

std::vector<TrashLedgerEntry> TrashLedger::appending(std::vector<TrashLedgerEntry> moved,
                                                     std::vector<TrashLedgerEntry> ledger) {
  for (TrashLedgerEntry& entry : moved) {
    std::erase_if(ledger, [&](const auto& older) { return older.trashPath == entry.trashPath; });
    ledger.push_back(std::move(entry));
  }
  return ledger;
}

AutoCleanState TrashLedger::followingUser(AutoCleanState state, Date now) {
  std::erase_if(state.takenBack,
                [](const TrashLedgerEntry& entry) { return liesAtOldPlace(entry) == false; });
  std::vector<TrashLedgerEntry> ledger;
  for (TrashLedgerEntry& entry : state.ledger) {
    const TrashedState found = stateOf(entry);
    if (found == TrashedState::back) state.takenBack.push_back(entry);
    if (hasLeftTrash(found)) continue;
    if (entry.countingDate() - now > mostClockDrift) entry.countedFrom = now;
    ledger.push_back(std::move(entry));
  }
  state.ledger = std::move(ledger);
  return state;
}

bool TrashLedger::wasTakenBack(const AutoCleanTarget& target, const AutoCleanState& state) {
  const auto tellsOf = [&](const TrashLedgerEntry& entry) {
    return isUnchanged(entry, target.candidate.url, target.candidate.resourceIdentity)
           && target.candidate.lastModified <= entry.trashedAt;
  };
  return std::ranges::any_of(state.takenBack, tellsOf) || std::ranges::any_of(state.ledger, tellsOf);
}

TrashedState TrashLedger::stateOf(const TrashLedgerEntry& entry) {
  return TrashLook().at(
      {.url = Path(entry.trashPath), .identity = entry.identity, .originalURL = Path(entry.originalPath)});
}

bool TrashLedger::wasUsedSince(const TrashLedgerEntry& entry) {
  const Path trashed(entry.trashPath);
  const auto folder = FileStatus::of(trashed);
  if (!folder) return false;
  const PileTally tally = PileTally::measure(trashed);
  // Reading doesn't count: people look at what lies there before they empty it.
  return !tally.isComplete
         || std::max({std::optional(folder->modified), tally.latestArrival, tally.newestModification})
                > std::min(entry.trashedAt, entry.countingDate());
}

bool TrashLedger::isOutdated(const TrashLedgerEntry& entry) {
  const Path trashed(entry.trashPath);
  return Trash(trashed.parent()).wasMovedInAfter(entry.trashedAt, trashed);
}
