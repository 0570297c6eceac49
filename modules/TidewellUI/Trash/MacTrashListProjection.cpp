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

std::vector<Placed> rowsOf(const std::vector<MacTrashBatch::Shared>& batches, MacTrashMoveOrigin origin,
                           const std::unordered_map<std::string, Date>& moveDates,
                           const MacTrashMovedByYouList& movedByYou) {
  const HostFolders folders;
  std::vector<Placed> rows;
  size_t position = 0;
  for (const MacTrashBatch::Shared& batch : batches | std::views::reverse)
    for (const CleanedItem& item : batch->items | std::views::reverse) {
      const size_t own = position++;
      if (!item.isRestoreAuthorized()) continue;
      const std::string key =
          TrashItem{.url = *item.destinationURL, .identity = *item.restoreSourceIdentity}.key();
      const auto inTrash = movedByYou.items.find(key);
      if (inTrash == movedByYou.items.end()) continue;
      const auto movedAt = moveDates.find(key);
      rows.push_back({.row = {.id = key,
                              .candidate = item.candidate,
                              .bytes = inTrash->second.sizeBytes,
                              .isLowerBound = inTrash->second.isSizeLowerBound,
                              .origin = origin,
                              .destinationURL = inTrash->second.url,
                              .place = folders.abbreviated(placeOf(item.candidate))},
                      .movedAt = movedAt == moveDates.end() ? std::nullopt : std::optional(movedAt->second),
                      .position = own});
    }
  return rows;
}

}  // namespace

std::string MacTrashListRow::displayName(const TidewellCopy& copy) const {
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
    return names(a.row.candidate.displayName, b.row.candidate.displayName);
  });

  MacTrashListProjection projection = {.unconfirmedCount = movedByYou.unconfirmedCount};
  std::unordered_set<std::string> listed;
  for (Placed& placed : rows)
    if (listed.insert(placed.row.id).second) projection.thisRunRows.push_back(std::move(placed.row));

  MacTrashEarlierSummary earlier;
  for (const auto& [key, item] : movedByYou.items) {
    if (listed.contains(key)) continue;
    ++earlier.count;
    earlier.bytes = saturatingSum(earlier.bytes, item.sizeBytes);
    earlier.isLowerBound |= item.isSizeLowerBound;
  }
  if (earlier.count > 0) projection.earlier = earlier;
  projection.showsRestoreLimitLine = projection.earlier.has_value();
  return projection;
}
