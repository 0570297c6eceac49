/*
 * Checks how the results of moving items to the trash and of restoring them are summed up into a
 * kind, counts and byte totals. Each outcome is made from a result and the list of what was asked
 * for, so items that the result doesn't mention can still be noticed. Restoring has its own rules
 * for a name that is taken again, and two restore outcomes can be joined.
 */
#include <gmock/gmock.h>

#include "CleanerCore/Model/CleanupOutcome.h"

using testing::SizeIs;

namespace {

// Each is 10 bytes, so a byte total is ten times the count of its items.
CleanupCandidate candidate(const char* name) {
  return CleanupCandidate::make({.url = Path("/home/a/.cache") / name, .sizeBytes = 10});
}

std::vector<CleanupCandidate> candidates(std::initializer_list<const char*> names) {
  std::vector<CleanupCandidate> all;
  for (const char* name : names) all.push_back(candidate(name));
  return all;
}

CleanedItem moved(const char* name) {
  return {.candidate = candidate(name), .destinationURL = Path("/trash") / name};
}

}  // namespace

TEST(MoveOutcome, TellsWhatWasMovedAndWhyTheRestStayed) {
  CleanResult result = {.cleanedItems = {moved("a"), moved("b")}, .goneItems = {candidate("gone")}};
  EXPECT_EQ(MoveOutcome::of(result, candidates({"a", "b", "gone"})).kind, OutcomeKind::done)
      << "what had gone isn't a failure";

  for (const char* name : {"c", "d", "e", "f"})
    result.failedItems.push_back({candidate(name), "Permission denied", ItemCause::noAccess});
  result.failedItems.push_back({candidate("g"), "No space left on device", ItemCause::diskFull});
  const auto requested = candidates({"a", "b", "gone", "c", "d", "e", "f", "g"});
  const MoveOutcome partial = MoveOutcome::of(result, requested);
  EXPECT_EQ(partial.kind, OutcomeKind::partial);
  // Of the eight asked for, the one that had gone isn't counted: two moved and five left make
  // seven.
  EXPECT_EQ(partial.requestedCount, 7);
  EXPECT_EQ(partial.doneBytes, 20);
  EXPECT_EQ(partial.leftCount, 5);
  EXPECT_EQ(partial.leftBytes, 50);
  // The full disk is named as the cause, although four of the five failures were for lack of
  // access.
  EXPECT_EQ(partial.stoppedBy, ItemCause::diskFull);
  ASSERT_THAT(partial.firstLeft, SizeIs(CleanupOutcome::mostNamed));
  // Items are named in the order they failed, so c comes first.
  EXPECT_EQ(partial.firstLeft[0],
            (LeftItem{"c", {ItemCause::noAccess, "Permission denied"}, Path("/home/a/.cache/c")}));

  // With no item moved, the same failures no longer make a partial outcome.
  result.cleanedItems.clear();
  EXPECT_EQ(MoveOutcome::of(result, requested).kind, OutcomeKind::nothing);
  result.failedItems.clear();
  EXPECT_EQ(MoveOutcome::of(result, candidates({"gone"})).kind, OutcomeKind::nothing) << "and people read so";
}

TEST(MoveOutcome, IsWholeWhenTheStopCameTooLate) {
  const CleanResult result = {.cleanedItems = {moved("a"), moved("b")}, .wasCancelled = true};
  EXPECT_EQ(MoveOutcome::of(result, candidates({"a", "b"})).kind, OutcomeKind::done);
  // c is neither moved nor failed, so here the stop did leave something undone.
  EXPECT_EQ(MoveOutcome::of(result, candidates({"a", "b", "c"})).kind, OutcomeKind::cancelled);
}

TEST(RestoreOutcome, CountsOnlyWhatSomebodyMissesInItsPlace) {
  CleanedItem models = moved("models"), own = moved("own");
  models.candidate.category = CleanupCategory::developerToolCaches;  // Its program makes an empty folder.
  own.candidate.category = CleanupCategory::customFolder;
  const RestoreResult result = {.restoredItems = {{moved("a"), Path("/home/a/.cache/a")}},
                                .failedItems = {{models, "", ItemCause::nameTaken},
                                                {own, "", ItemCause::nameTaken},
                                                {moved("gone"), "", ItemCause::missing},
                                                {moved("remade"), "", ItemCause::nameTaken}}};
  const auto outcome = RestoreOutcome::of(result, {moved("a"), models, own, moved("gone"), moved("remade")});
  EXPECT_EQ(outcome.kind, OutcomeKind::partial);
  EXPECT_EQ(outcome.requestedCount, 4);
  // models and own are left, 10 bytes each. Three names were taken, but only the item whose
  // category wasn't changed counts as remade.
  EXPECT_EQ(outcome.leftCount, 2);
  EXPECT_EQ(outcome.leftBytes, 20);
  EXPECT_EQ(outcome.failedCount, 3);
  EXPECT_EQ(outcome.remadeCount, 1);

  CleanedItem rest = moved("rest");
  rest.isPartlyDeleted = true;
  // One unknown size makes the joined total unknown, though the first outcome had its 20 bytes.
  EXPECT_EQ(
      outcome.joined(RestoreOutcome::of({.failedItems = {{rest, "", ItemCause::other}}}, {rest})).leftBytes,
      std::nullopt)
      << "nobody has measured what a deletion left";

  const RestoreResult remade = {.failedItems = {{moved("remade"), "", ItemCause::nameTaken}}};
  // Nothing was put back, so this isn't done, even if nobody misses the item.
  EXPECT_EQ(RestoreOutcome::of(remade, {moved("remade")}).kind, OutcomeKind::nothing);
}
