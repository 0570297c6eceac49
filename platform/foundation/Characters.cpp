#include "foundation/Characters.h"

#include <algorithm>

#include "foundation/CharacterTable.h"

bool isVisibleLetterOrNumber(char32_t codePoint) {
  const auto next = std::ranges::upper_bound(letterAndNumberBorders, codePoint);
  return (next - letterAndNumberBorders) % 2 == 1;
}
