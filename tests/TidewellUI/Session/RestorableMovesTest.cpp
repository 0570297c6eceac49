#include <gmock/gmock.h>

#include "TidewellUI/Session/RestorableMoves.h"
#include "testsupport/TestHome.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

CleanedItem item(std::string id, bool canComeBack = true) {
  CleanedItem item = {.candidate = {.id = std::move(id)}};
  if (canComeBack) {
    item.destinationURL = Path("/trash/item");
    item.restoreSourceIdentity = FileResourceIdentity();
  }
  return item;
}

CleanupScope scope(const Path& folder) {
  return CleanupScope({ScanLocation::make({.rootURL = folder})});
}

std::vector<std::string> ids(const CleanResult& result) {
  std::vector<std::string> ids;
  for (const CleanedItem& item : result.cleanedItems) ids.push_back(item.candidate.id);
  return ids;
}

}  // namespace

TEST(RestorableMoves, GoOnForAsLongAsSomethingCanComeBack) {
  const TestHome home;
  const auto first = scope(home.makeFolder("first")), second = scope(home.makeFolder("second"));
  const CleanResult earlier = {.cleanedItems = {item("a"), item("b", false), item("c")}};
  const auto after = [&](const CleanResult& before, CleanResult latest) {
    return RestorableMoves::adding(before, first, std::move(latest), second);
  };

  auto moves = after(earlier, {.cleanedItems = {item("c"), item("d")}, .wasCancelled = true});
  EXPECT_THAT(ids(moves.result), ElementsAre("a", "b", "c", "d"));
  EXPECT_TRUE(moves.result.wasCancelled);
  EXPECT_THAT(moves.scope.locations(), SizeIs(2));

  moves = after(earlier, {.failedItems = {{{}, "reason"}}});
  EXPECT_THAT(ids(moves.result), ElementsAre("a", "b", "c"));
  EXPECT_THAT(moves.result.failedItems, SizeIs(1));
  EXPECT_EQ(moves.scope.locations(), first.locations());

  moves = after({.cleanedItems = {item("b", false)}}, {.cleanedItems = {item("d")}});
  EXPECT_THAT(ids(moves.result), ElementsAre("d"));
  EXPECT_EQ(moves.scope.locations(), second.locations());
}
