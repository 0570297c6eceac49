#include "AutoClean/BuildOutputSurvey.h"

#include <algorithm>
#include <tuple>

std::vector<StoragePile> StoragePile::sortedBySize(std::vector<StoragePile> piles) {
  std::ranges::sort(piles, [](const StoragePile& left, const StoragePile& right) {
    const auto leftBytes = left.size.knownBytes(), rightBytes = right.size.knownBytes();
    return std::tie(rightBytes, left.path) < std::tie(leftBytes, right.path);
  });
  return piles;
}
