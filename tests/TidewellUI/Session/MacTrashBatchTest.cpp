/*
 * Follows one batch of trashed items while the Trash changes behind its back. Looking at a batch
 * or taking restored items out gives a new batch and leaves the old one as it was, or returns the
 * very same pointer if nothing changed. The items shrink with each step, while the counts of what
 * was moved and what came back are carried along.
 */
#include <filesystem>
#include <gmock/gmock.h>

#include "TidewellUI/Session/MacTrashBatch.h"
#include "foundation/Trash.h"
#include "testsupport/TestHome.h"

using testing::SizeIs;

namespace {

/// Things that are really moved from a home folder to its Trash.
std::vector<CleanedItem> moveToTrash(const TestHome& home, std::initializer_list<const char*> names) {
  std::vector<CleanedItem> items;
  for (const char* name : names) {
    const Path place = home.write(std::string("caches/") + name);
    const Path inTrash = Trash::ofHome().moveIn(place).value();
    // The identity is read at the new place, after the move, since that is what a restore will
    // find there.
    items.push_back({.candidate = CleanupCandidate::make({.url = place, .sizeBytes = 10}),
                     .destinationURL = inTrash,
                     .restoreSourceIdentity = FileResourceIdentity::of(inTrash)});
  }
  return items;
}

}  // namespace

TEST(MacTrashBatch, KnowsWhatIsInTheTrashWhatIsBackAndWhatIsGone) {
  const TestHome home;
  const auto all = MacTrashBatch::of(moveToTrash(home, {"stays", "taken", "back", "deleted"}));
  EXPECT_EQ(MacTrashBatch::lookedAt(all), all)
      << "nothing has changed, and so nobody copies thousands of things";

  const Path trash = Trash::ofHome().folder();
  std::filesystem::rename((trash / "back").bytes(), (home / "caches/back").bytes());
  std::filesystem::remove((trash / "deleted").bytes());
  home.write("caches/taken", "a new one");
  // Of four items with 10 bytes each, two still lie in the Trash, which makes 20 bytes. Only
  // "stays" can go back, because a new file has taken the place of "taken".
  const auto left = MacTrashBatch::lookedAt(all);
  EXPECT_THAT(left->items, SizeIs(2));
  EXPECT_EQ(left->bytes, 20);
  EXPECT_EQ(left->restorableCount(), 1);

  std::filesystem::remove_all(trash.bytes());
  std::filesystem::create_directory(trash.bytes());
  // This look starts from the previous one, so the item that came back earlier is still counted
  // although the Trash is empty.
  const auto nothing = MacTrashBatch::lookedAt(left);
  EXPECT_THAT(nothing->items, SizeIs(0));
  EXPECT_EQ(nothing->movedCount, 4);
  EXPECT_EQ(nothing->backCount, 1);
}

TEST(MacTrashBatch, TakesOutWhatWasPutBack) {
  const auto item = [](std::string id) {
    return CleanedItem{.candidate = {.id = std::move(id)}, .destinationURL = Path("/trash/item")};
  };
  // The third item has no place in the Trash, so it doesn't count as moved.
  const auto all = MacTrashBatch::of({item("a"), item("b"), CleanedItem{.candidate = {.id = "deleted"}}});
  EXPECT_EQ(all->movedCount, 2);
  // An id that isn't in the batch changes nothing, and the same pointer comes back.
  EXPECT_EQ(MacTrashBatch::withoutRestored(all, {"other"}), all);
  const auto left = MacTrashBatch::withoutRestored(all, {"a"});
  EXPECT_THAT(left->candidateIDs(), testing::ElementsAre("b"));
  EXPECT_EQ(left->backCount, 1);
}
