#include "AutoClean/TrashLedger.h"

#include <algorithm>

#include "AutoClean/ClockDrift.h"
#include "AutoClean/PileTally.h"
#include "foundation/Trash.h"

namespace {

/// Whether `found` is the item as it was. In a home that was copied to a new disk it's another one, which
/// only its place and date tell.
bool isUnchanged(const TrashLedgerEntry& entry, const Path& place,
                 const std::optional<FileResourceIdentity>& found) {
  if (!found || found->systemNumber == entry.identity.systemNumber) return found == entry.identity;
  return place.bytes() == entry.originalPath && found->modificationDate == entry.identity.modificationDate;
}

/// Whether somebody took the item back, or may have: its disk may be away since, or its project have another
/// name.
bool mayBeTakenBack(const TrashLedgerEntry& entry, TrashedState found) {
  return found == TrashedState::back
         || (found == TrashedState::gone && !folderExists(Path(entry.originalPath).parent()));
}

/// The entry with the item as it lies in its old place again, if it does: on some disks a folder has another
/// date once it was moved, and would seem to be worked with.
TrashLedgerEntry asTakenBack(TrashLedgerEntry entry, TrashedState found, Date now) {
  const auto identity =
      found == TrashedState::back ? FileResourceIdentity::of(Path(entry.originalPath)) : std::nullopt;
  if (!identity) return entry;
  entry.identity = *identity;
  entry.trashedAt = now;
  return entry;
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
  std::vector<TrashLedgerEntry> ledger;
  for (TrashLedgerEntry& entry : state.ledger) {
    const TrashedState found = stateOf(entry);
    if (mayBeTakenBack(entry, found)) state.takenBack.push_back(asTakenBack(entry, found, now));
    if (hasLeftTrash(found)) continue;
    if (entry.countingDate() - now > mostClockDrift) entry.countedFrom = now;
    ledger.push_back(std::move(entry));
  }
  state.ledger = std::move(ledger);
  // What was worked with since matches nothing any more. So none is looked for, only the oldest go.
  if (state.takenBack.size() > maximumEntryCount)
    state.takenBack.erase(state.takenBack.begin(), state.takenBack.end() - maximumEntryCount);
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
  return TrashLook().at(entry.trashItem());
}

bool TrashLedger::wasUsedSince(const TrashLedgerEntry& entry) {
  const Path trashed(entry.trashPath);
  const auto folder = FileStatus::of(trashed);
  if (!folder) return false;
  const PileTally tally = PileTally::measure(trashed);
  // Reading doesn't count: people look at what lies there before they empty it. Dates tell nothing of what
  // came after the clock was set back.
  const bool holdsMore = entry.contentBytes ? tally.contentBytes > *entry.contentBytes  // See PileTally.
                                            : tally.bytes > entry.sizeBytes;
  return !tally.isComplete || holdsMore
         || std::max({std::optional(folder->modified), tally.latestArrival, tally.newestModification})
                > std::min(entry.trashedAt, entry.countingDate());
}

bool TrashLedger::isOutdated(const TrashLedgerEntry& entry) {
  const Path trashed(entry.trashPath);
  return Trash(trashed.parent()).wasMovedInAfter(entry.trashedAt, trashed);
}
