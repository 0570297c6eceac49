#include "AutoClean/BuildOutputSurvey.h"

#include <algorithm>
#include <tuple>

#include "AutoClean/PileTally.h"
#include "foundation/FileStatus.h"

std::optional<StoragePile> StoragePile::of(Kind kind, const Path& folder) {
  const auto status = FileStatus::of(folder);
  if (!status || !status->isFolder() || status->isMountPoint) return std::nullopt;
  PileTally tally = PileTally::measure(folder);
  if (!tally.isComplete) tally.names.missTheRest();
  StoragePile pile = {.kind = kind, .path = folder.bytes(), .otherFile = tally.names.other()};
  if (tally.isComplete) {
    pile.size = PileSize::exact(tally.bytes);
    pile.lastModified = tally.newestModification;
  } else if (tally.readItemCount > 0) {
    pile.size = PileSize::atLeast(tally.bytes);
  }
  return pile;
}

std::vector<StoragePile> StoragePile::sortedBySize(std::vector<StoragePile> piles) {
  std::ranges::sort(piles, [](const StoragePile& left, const StoragePile& right) {
    const auto leftBytes = left.size.knownBytes(), rightBytes = right.size.knownBytes();
    return std::tie(rightBytes, left.path) < std::tie(leftBytes, right.path);
  });
  return piles;
}
