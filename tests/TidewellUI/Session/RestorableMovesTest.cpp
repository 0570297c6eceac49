/*
 * Moves real files to the Trash and checks what the session remembers of them over several
 * batches. Each move adds a batch and its scope; looking again compares the batches with the disk,
 * and the results of restores and deletions are worked in afterwards. All of these return new
 * moves and leave the old ones alone, so a test can ask an earlier state again. Every item carries
 * 10 bytes and the identity it had in the Trash, from which the expected sums and states follow.
 */
#include <filesystem>
#include <gmock/gmock.h>

#include "TidewellUI/Session/RestorableMoves.h"
#include "foundation/Trash.h"
#include "testsupport/TestClock.h"
#include "testsupport/TestHome.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

/// A home folder from which things are really moved to the Trash.
class Moves : public testing::Test {
 protected:
  // The file is written anew each time, so the same name can be moved more than once.
  CleanedItem move(const std::string& name) const {
    const Path place = home_.write("caches/" + name);
    const Path trashed = Trash::ofHome().moveIn(place).value();
    return {.candidate = CleanupCandidate::make({.url = place, .displayName = name, .sizeBytes = 10}),
            .destinationURL = trashed,
            .restoreSourceIdentity = FileResourceIdentity::of(trashed)};
  }
  CleanupScope scope(const std::string& folder) const {
    return CleanupScope({ScanLocation::make({.rootURL = home_.makeFolder(folder)})});
  }

  const TestHome home_;
  const Path trash_ = Trash::ofHome().folder();
};

std::vector<std::string> names(const MacTrashBatch& batch) {
  std::vector<std::string> names;
  for (const CleanedItem& item : batch.items) names.push_back(item.candidate.displayName);
  return names;
}

}  // namespace

TEST_F(Moves, KnowWhatIsInTheTrashWhatIsBackAndWhatIsGone) {
  // Five items go in, but the empty one has no place in the Trash, which leaves four.
  const auto moves = RestorableMoves().adding(
      {move("stays"), move("taken"), move("back"), move("deleted"), CleanedItem()}, scope("caches"));
  EXPECT_EQ(moves.latest()->movedCount, 4) << "not what was deleted at once";
  EXPECT_EQ(moves.lookedAt({}).latest(), moves.latest())
      << "nothing has changed, and so nobody copies thousands of things";

  fs::rename((trash_ / "back").bytes(), (home_ / "caches/back").bytes());
  fs::remove((trash_ / "deleted").bytes());
  home_.write("caches/taken", "a new one");
  const auto left = moves.lookedAt({});
  EXPECT_THAT(names(*left.latest()), ElementsAre("stays", "taken"));
  EXPECT_EQ(left.latest()->bytes, 20);
  // "taken" can't go back because its place is occupied, yet it can still be deleted for good.
  EXPECT_EQ(left.latest()->restorableCount, 1);
  EXPECT_EQ(left.latest()->deletableCount, 2);

  EXPECT_TRUE(left.mayBeUndone());
  {
    // After 25 hours the items still lie in the Trash, but the time for an undo is over. Only a
    // batch that really holds something starts it again. The clock has a block of its own, so that
    // the question after it is asked in the present.
    const TestClock clock(Date::now() + 25 * 60 * 60);
    EXPECT_FALSE(left.mayBeUndone()) << "nor does an update wait for it any longer";
    EXPECT_TRUE(left.adding({move("today")}, scope("caches")).mayBeUndone());
    EXPECT_FALSE(left.adding({}, scope("caches")).mayBeUndone()) << "nothing could be moved";
  }
  fs::remove_all(trash_.bytes());
  fs::create_directory(trash_.bytes());
  // The moves were not looked at again here, so this answer must come from the Trash itself.
  EXPECT_FALSE(left.mayBeUndone()) << "the file manager has emptied the Trash";
  const auto nothing = left.lookedAt({});
  EXPECT_THAT(nothing.latest()->items, IsEmpty());
  EXPECT_EQ(nothing.latest()->movedCount, 4);
  EXPECT_EQ(nothing.latest()->backCount, 1);
}

TEST_F(Moves, KeepTheSameCacheAsOftenAsItWasMoved) {
  // Both come from the same place, and the second could be written there only because the first
  // had left.
  const CleanedItem first = move("cache"), second = move("cache");
  auto moves = RestorableMoves().adding({first, move("other")}, scope("caches"));
  moves = moves.adding({second}, scope("more")).lookedAt({});
  ASSERT_THAT(moves.batches, SizeIs(2));
  EXPECT_THAT(moves.scope.locations(), SizeIs(2));
  EXPECT_EQ(moves.latest()->restorableCount, 1);
  // Just one of the two caches can go back to their common place. The older one counts as blocked,
  // while "other" from the same batch is free to return.
  EXPECT_THAT(moves.batches[0]->states, ElementsAre(TrashedState::blocked, TrashedState::whole))
      << "the latest goes back";

  // An item leaves its batch when it was restored, and also when the restore found it missing. The
  // two caches look alike, so each has to be taken from the right batch.
  moves = moves.after({.restoredItems = {{second, second.candidate.url}},
                       .failedItems = {{.cleanedItem = first, .cause = ItemCause::missing}}});
  EXPECT_THAT(moves.latest()->items, IsEmpty());
  EXPECT_THAT(names(*moves.batches[0]), ElementsAre("other"));
  // Now both batches are empty, and only one of them is kept.
  fs::remove((trash_ / "other").bytes());
  EXPECT_THAT(moves.lookedAt({}).batches, SizeIs(1)) << "what others have emptied is forgotten";
}

TEST_F(Moves, KnowWhatADeletionLeft) {
  const CleanedItem half = move("half"), untouched = move("untouched");
  const auto moves = RestorableMoves().adding({half, untouched}, scope("caches"));
  std::vector<TrashPurgeFailure> remains;
  for (const CleanedItem& item : {half, untouched}) {
    const Path trashed = *item.destinationURL;
    // A later modification time gives the item another identity, as a deletion that stopped
    // halfway might.
    fs::last_write_time(trashed.bytes(), fs::last_write_time(trashed.bytes()) + std::chrono::hours(1));
    remains.push_back({.item = item.trashItem(),
                       .remainingIdentity = FileResourceIdentity::of(trashed),
                       .isPartlyDeleted = item == half});
  }
  // Without word from the deletion, any such change looks like someone else's.
  EXPECT_THAT(moves.lookedAt({}).latest()->states, ElementsAre(TrashedState::changed, TrashedState::changed));
  const auto after = moves.lookedAt(remains);
  // The deletion reports the new identities, so the items are recognised again: one is whole, the
  // other partly deleted.
  EXPECT_THAT(after.latest()->states, ElementsAre(TrashedState::partlyDeleted, TrashedState::whole));
  // Only the whole item adds its 10 bytes. Nobody knows how much of the other is left, so the sum
  // is a lower bound.
  EXPECT_EQ(after.latest()->bytes, 10);
  EXPECT_TRUE(after.latest()->isBytesLowerBound);
}
