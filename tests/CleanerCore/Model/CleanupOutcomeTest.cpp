#include <gmock/gmock.h>

#include "CleanerCore/Model/CleanupOutcome.h"

using testing::ElementsAre;
using testing::SizeIs;

namespace {

CleanupCandidate candidate(const char* name, std::int64_t bytes = 10) {
  return CleanupCandidate::make({.url = Path("/home/a/.cache") / name, .sizeBytes = bytes});
}

CleanedItem moved(const char* name) {
  return {.candidate = candidate(name), .destinationURL = Path("/trash") / name};
}

}  // namespace

TEST(MoveOutcome, TellsWhatWasMovedAndWhyTheRestStayed) {
  CleanResult result = {.cleanedItems = {moved("a"), moved("b")}, .goneItems = {candidate("gone")}};
  EXPECT_EQ(MoveOutcome::of(result, 3).kind, OutcomeKind::done);  // What had gone isn't a failure.

  for (const char* name : {"c", "d", "e", "f"})
    result.failedItems.push_back({candidate(name), "Permission denied", ItemCause::noAccess});
  result.failedItems.push_back({candidate("g", 5), "No space left on device", ItemCause::diskFull});
  const MoveOutcome partial = MoveOutcome::of(result, 8);
  EXPECT_EQ(partial.kind, OutcomeKind::partial);
  EXPECT_EQ(partial.requestedCount, 7);
  EXPECT_EQ(partial.doneBytes, 20);
  EXPECT_EQ(partial.leftCount, 5);
  EXPECT_EQ(partial.leftBytes, 45);
  EXPECT_EQ(partial.stoppedBy, ItemCause::diskFull);
  ASSERT_THAT(partial.firstLeft, SizeIs(3));
  EXPECT_EQ(partial.firstLeft[0], (LeftItem{"c", {ItemCause::noAccess, "Permission denied"}}));

  result.cleanedItems.clear();
  EXPECT_EQ(MoveOutcome::of(result, 6).kind, OutcomeKind::nothing);
}

TEST(MoveOutcome, IsWholeWhenTheStopCameTooLate) {
  const CleanResult result = {.cleanedItems = {moved("a"), moved("b")}, .wasCancelled = true};
  EXPECT_EQ(MoveOutcome::of(result, 2).kind, OutcomeKind::done);
  EXPECT_EQ(MoveOutcome::of(result, 3).kind, OutcomeKind::cancelled);
}
