#include <gmock/gmock.h>

#include "TidewellUI/Session/RestorableMoves.h"
#include "testsupport/TestHome.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

CleanedItem item(std::string id, bool canComeBack = true) {
  CleanedItem item = {.candidate = {.id = std::move(id)}, .destinationURL = Path("/trash/item")};
  if (canComeBack) item.restoreSourceIdentity = FileResourceIdentity();
  return item;
}

CleanupScope scope(const Path& folder) {
  return CleanupScope({ScanLocation::make({.rootURL = folder})});
}

std::vector<std::string> ids(const RestorableMoves& moves) {
  std::vector<std::string> ids;
  for (const CleanedItem& item : moves.restorable({"a", "b", "c", "d"})) ids.push_back(item.candidate.id);
  return ids;
}

}  // namespace

TEST(RestorableMoves, GoOnForAsLongAsSomethingCanComeBack) {
  const TestHome home;
  const auto first = scope(home.makeFolder("first")), second = scope(home.makeFolder("second"));
  const auto earlier = RestorableMoves().adding({item("a"), item("b", false), item("c")}, first);
  EXPECT_THAT(ids(earlier), ElementsAre("a", "c"));
  EXPECT_FALSE(earlier.hasRestorable({"b", "d"}));

  const auto both = earlier.adding({item("c"), item("d")}, second);
  EXPECT_THAT(ids(both), ElementsAre("a", "c", "d")) << "what was moved again is there once";
  EXPECT_THAT(both.latest()->candidateIDs(), ElementsAre("c", "d"));
  EXPECT_THAT(both.scope.locations(), SizeIs(2));

  const auto afterNothing = earlier.adding({}, second);
  EXPECT_THAT(ids(afterNothing), ElementsAre("a", "c"));
  EXPECT_THAT(afterNothing.latest()->items, IsEmpty());
  EXPECT_EQ(afterNothing.scope.locations(), first.locations());

  const auto onlyLatest = both.removing({{item("a")}, {item("c")}, {item("d")}}).adding({item("d")}, second);
  EXPECT_THAT(onlyLatest.batches, SizeIs(1));
  EXPECT_EQ(onlyLatest.scope.locations(), second.locations());
}
