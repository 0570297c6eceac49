#include "AutoClean/TrashLedger.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "AutoClean/PileTally.h"
#include "foundation/Calendar.h"
#include "foundation/Trash.h"

namespace {

/// A computer whose clock has no battery begins on the same wrong day at each start.
constexpr std::int64_t mostCountedDays = 30;

/// Whether `target` is what the entry tells of, as it was. Neither its number nor its own date says so: disks
/// may give it others when it moves, or when they are mounted anew.
bool isUnchanged(const TrashLedgerEntry& entry, const AutoCleanTarget& target) {
  // On other disks, and in archives, dates are less exact: by two seconds at most.
  if (entry.contentBytes == target.contentBytes && entry.contentModified && target.contentModified
      && std::abs(*entry.contentModified - *target.contentModified) <= 2)
    return true;
  const bool isKnown = target.candidate.url.bytes() == entry.originalPath
                       || target.candidate.resourceIdentity == entry.identity;
  return isKnown && target.contentModified <= entry.trashedAt;
}

/// Adds what earlier versions didn't note. It can be seen as long as it lies in the Trash.
void noteContent(TrashLedgerEntry& entry) {
  if (entry.contentBytes) return;
  const PileTally tally = PileTally::measure(Path(entry.trashPath));
  if (!tally.isComplete) return;
  entry.contentBytes = tally.contentBytes;
  entry.contentModified = tally.newestModification;
}

/// To be asked when the item has just left the Trash. What holds the same in the place that it came from is
/// it, or a copy, which many people and disks date anew.
void noteCopy(TrashLedgerEntry& entry) {
  const PileTally there = PileTally::measure(Path(entry.originalPath));
  if (there.isComplete && there.contentBytes == entry.contentBytes)
    entry.contentModified = there.newestModification;
}

}  // namespace

std::int64_t TrashLedger::roomIn(const std::vector<TrashLedgerEntry>& ledger) {
  return maximumEntryCount - std::ranges::count(ledger, false, &TrashLedgerEntry::isLeftToUser);
}

void TrashLedger::countDay(AutoCleanState& state, Date now) {
  const auto isToday = [&](Date date) { return calendar::day(date) == calendar::day(now); };
  if (std::ranges::any_of(state.countedDays, isToday)) return;
  state.countedDays.push_back(now);
  if (std::ssize(state.countedDays) > mostCountedDays) state.countedDays.erase(state.countedDays.begin());
  for (TrashLedgerEntry& entry : state.ledger)
    if (!entry.isLeftToUser && entry.daysInTrash && isInTrash(stateOf(entry))) ++*entry.daysInTrash;
}

std::vector<TrashLedgerEntry> TrashLedger::dueEntries(const AutoCleanState& state, Date now) {
  const auto isOfLastWeek = [&](Date date) {
    const auto daysAgo = (calendar::day(now) - calendar::day(date)).count();
    return daysAgo > 0 && daysAgo <= AutoCleanConfig::trashRetentionDays;
  };
  const bool wasAway = std::ranges::none_of(state.countedDays, isOfLastWeek);
  // Today has only begun.
  const std::int64_t mostDays = AutoCleanConfig::trashRetentionDays + (wasAway ? 1 : 0);
  std::vector<TrashLedgerEntry> due;
  for (const TrashLedgerEntry& entry : state.ledger)
    if (!entry.isLeftToUser && entry.daysInTrash > mostDays) due.push_back(entry);
  return due;
}

std::vector<TrashLedgerEntry> TrashLedger::handedToUser(std::vector<TrashLedgerEntry> ledger) {
  for (TrashLedgerEntry& entry : ledger) entry.isLeftToUser = true;
  return ledger;
}

void TrashLedger::append(std::vector<TrashLedgerEntry> moved, AutoCleanState& state) {
  for (TrashLedgerEntry& entry : moved) {
    letGo(state, [&](const TrashLedgerEntry& older) { return older.trashPath == entry.trashPath; });
    state.ledger.push_back(std::move(entry));
  }
}

void TrashLedger::letGo(AutoCleanState& state, const std::function<bool(const TrashLedgerEntry&)>& hasLeft) {
  const auto left = std::ranges::stable_partition(state.ledger, std::not_fn(hasLeft));
  std::ranges::for_each(left, noteCopy);
  std::ranges::move(left, std::back_inserter(state.takenBack));
  state.ledger.erase(left.begin(), left.end());
  // What was worked with since matches nothing any more. So none is looked for, only the oldest go.
  if (std::ssize(state.takenBack) > maximumEntryCount)
    state.takenBack.erase(state.takenBack.begin(), state.takenBack.end() - maximumEntryCount);
}

void TrashLedger::letGoEmptied(AutoCleanState& state, const std::set<Uuid>& emptied) {
  const auto isEmptied = [&](const TrashLedgerEntry& entry) { return emptied.contains(entry.id); };
  letGo(state, isEmptied);
  for (TrashLedgerEntry& entry : state.takenBack) {
    if (!isEmptied(entry)) continue;
    entry.originalPath.clear();
    entry.identity = {};
  }
}

AutoCleanState TrashLedger::followingUser(AutoCleanState state) {
  letGo(state, [](const TrashLedgerEntry& entry) { return hasLeftTrash(stateOf(entry)); });
  auto surplus = std::ranges::count(state.ledger, true, &TrashLedgerEntry::isLeftToUser) - maximumEntryCount;
  std::set<Uuid> oldest;
  for (const TrashLedgerEntry& entry : state.ledger)
    if (entry.isLeftToUser && surplus-- > 0) oldest.insert(entry.id);
  letGo(state, [&](const TrashLedgerEntry& entry) { return oldest.contains(entry.id); });
  std::ranges::for_each(state.ledger, noteContent);
  return state;
}

bool TrashLedger::wasTakenBack(const AutoCleanTarget& target, const AutoCleanState& state) {
  const auto isTarget = [&](const TrashLedgerEntry& entry) { return isUnchanged(entry, target); };
  // What is still in the Trash may have been copied out.
  const auto isCopied = [&](const TrashLedgerEntry& entry) {
    if (target.candidate.url.bytes() == entry.originalPath)
      return entry.contentBytes == target.contentBytes || isTarget(entry);
    // Two builds that are alike were there before. Not every disk can tell.
    const auto& identity = target.candidate.resourceIdentity;
    const bool wasThereBefore =
        identity && identity->creationDate && *identity->creationDate <= entry.trashedAt;
    return isTarget(entry) && !wasThereBefore;
  };
  return std::ranges::any_of(state.takenBack, isTarget) || std::ranges::any_of(state.ledger, isCopied);
}

TrashedState TrashLedger::stateOf(const TrashLedgerEntry& entry) {
  return TrashLook().at(entry.trashItem());
}

bool TrashLedger::wasUsedSince(const TrashLedgerEntry& entry) {
  const Path trashed(entry.trashPath);
  const auto folder = FileStatus::of(trashed);
  if (!folder) return false;
  const PileTally tally = PileTally::measure(trashed);
  // Reading doesn't count: people look at what lies there before they empty it. The date of the move says
  // nothing of what came after the clock was set back, but what was in the files then does.
  return !tally.isComplete || tally.contentBytes > entry.contentBytes
         || tally.newestModification > entry.contentModified
         || std::max(std::optional(folder->modified), tally.latestArrival) > entry.trashedAt;
}

bool TrashLedger::isOutdated(const TrashLedgerEntry& entry) {
  const Path trashed(entry.trashPath);
  return Trash(trashed.parent()).wasMovedInAfter(entry.trashedAt, trashed);
}
