#include "TidewellUI/Agents/MacNowPileList.h"

#include <algorithm>

#include "foundation/Numbers.h"

MacNowPileList MacNowPileList::of(std::vector<StoragePile> piles,
                                  const std::map<std::string, std::set<AgentKind>>& sharedWith,
                                  std::set<AgentKind> handedOffTo) {
  constexpr std::int64_t limit = 5;
  MacNowPileList list = {.placeCount = std::ssize(piles), .handedOffTo = std::move(handedOffTo)};
  for (const StoragePile& pile : piles) {
    if (!pile.otherFile) {
      if (const auto bytes = pile.size.knownBytes())
        list.minimumTotalBytes = saturatingSum(list.minimumTotalBytes.value_or(0), *bytes);
      if (pile.size.kind != PileSize::Kind::exact) list.hasOnlyExactSizes = false;
    }
    if (pile.kind == StoragePile::Kind::workspaceBuildOutput) list.hasWorkspaceBuildOutput = true;
    if (const auto others = sharedWith.find(pile.path); others != sharedWith.end())
      list.sharedWith.insert(*others);
  }
  list.hiddenCount = std::max<std::int64_t>(0, list.placeCount - limit);
  list.visible = StoragePile::sortedBySize(std::move(piles));
  list.visible.resize(static_cast<size_t>(list.placeCount - list.hiddenCount));
  return list;
}
