#include "TidewellUI/Trash/MacTrashListProjection.h"

#include <algorithm>
#include <ranges>
#include <unordered_map>
#include <unordered_set>

#include "TidewellUI/Wording/CandidateTitle.h"
#include "foundation/HostFolders.h"
#include "text/Collation.h"

namespace {

/// A row with what decides its place in the list.
struct Placed {
  MacTrashListRow row;
  std::optional<Date> movedAt = {};
  size_t position = 0;  ///< From the end of all that was moved from its page.
};

/// Where it was. Backups lie in folders with numbers for names, which tell nobody anything.
Path placeOf(const CleanupCandidate& candidate) {
  return candidate.category == CleanupCategory::deviceBackups ? candidate.url.parent() : candidate.url;
}

std::string diskOf(const TrashItem& item) {
  return item.identity.volumeName.value_or("");
}

std::vector<Placed> rowsOf(const std::vector<MacTrashBatch::Shared>& batches, MacTrashMoveOrigin origin,
                           const std::unordered_map<std::string, Date>& moveDates,
                           const MacTrashMovedByYouList& movedByYou) {
  const HostFolders folders;
  std::vector<Placed> rows;
  size_t position = 0;
  for (const MacTrashBatch::Shared& batch : batches | std::views::reverse)
    for (const CleanedItem& item : batch->items | std::views::reverse) {
      const size_t own = position++;
      const std::string key = item.trashItem().key();
      const auto found = movedByYou.things.find(key);
      if (found == movedByYou.things.end()) continue;
      const auto& [inTrash, state] = found->second;
      const auto movedAt = moveDates.find(key);
      rows.push_back({.row = {.id = key,
                              .item = item,
                              .state = state,
                              .bytes = inTrash.sizeBytes,
                              .isLowerBound = inTrash.isSizeLowerBound,
                              .origin = origin,
                              .place = folders.abbreviated(placeOf(item.candidate)),
                              .disk = diskOf(inTrash)},
                      .movedAt = movedAt == moveDates.end() ? std::nullopt : std::optional(movedAt->second),
                      .position = own});
    }
  return rows;
}

}  // namespace

std::string MacTrashListRow::displayName(const TidewellCopy& copy) const {
  const CleanupCandidate& candidate = item.candidate;
  if (candidate.category == CleanupCategory::deviceBackups) return copy.categoryName(candidate.category);
  return candidateTitle(candidate, copy);
}

MacTrashListProjection MacTrashListProjection::of(const MacTrashMovesOfThisRun& moves,
                                                  const ManualTrashLedgerLoad& ledger,
                                                  const MacTrashMovedByYouList& movedByYou) {
  std::unordered_map<std::string, Date> moveDates;
  if (ledger)
    for (const ManualTrashLedgerEntry& entry : *ledger)
      moveDates.emplace(entry.trashItem().key(), entry.movedAt);

  std::vector<Placed> rows;
  for (const auto& [origin, moved] : moves)
    std::ranges::move(rowsOf(moved, origin, moveDates, movedByYou), std::back_inserter(rows));
  std::ranges::stable_sort(rows, [names = Collation::likeFileManager("")](const Placed& a, const Placed& b) {
    // Without a date, it comes last.
    if (a.movedAt != b.movedAt) return a.movedAt > b.movedAt;
    if (a.position != b.position) return a.position < b.position;
    return names(a.row.item.candidate.displayName, b.row.item.candidate.displayName);
  });

  MacTrashListProjection projection;
  std::unordered_set<std::string> listed;
  for (Placed& placed : rows)
    if (listed.insert(placed.row.id).second) projection.thisRunRows.push_back(std::move(placed.row));
  projection.restorableCount = std::ranges::count_if(
      projection.thisRunRows, [](const MacTrashListRow& row) { return canBePutBack(row.state); });

  MacTrashEarlierSummary earlier;
  std::map<std::pair<TrashedState, std::string>, std::int64_t> notes;
  for (const auto& [key, thing] : movedByYou.things) {
    if (listed.contains(key)) continue;
    ++earlier.count;
    earlier.bytes = saturatingSum(earlier.bytes, thing.item.sizeBytes);
    earlier.isLowerBound |= thing.item.isSizeLowerBound;
    // What was moved earlier isn't put back from here, so it doesn't matter whether it could be.
    if (thing.state == TrashedState::whole || thing.state == TrashedState::blocked
        || thing.state == TrashedState::folderMissing)
      continue;
    ++notes[{thing.state, thing.state == TrashedState::outOfReach ? diskOf(thing.item) : ""}];
  }
  if (earlier.count > 0) projection.earlier = earlier;
  for (const auto& [note, count] : notes)
    projection.earlierNotes.push_back({.state = note.first, .disk = note.second, .count = count});
  return projection;
}
