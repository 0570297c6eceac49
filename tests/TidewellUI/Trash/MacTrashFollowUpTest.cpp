#include <gtest/gtest.h>

#include "TidewellUI/Trash/MacTrashFollowUp.h"
#include "TidewellUI/Trash/MacTrashResultLines.h"

namespace {

using enum MacTrashBatchPresence;

constexpr std::int64_t gigabyte = 1'000'000'000;

CleanedItem item(const std::string& name, std::int64_t size = gigabyte, std::uint64_t fileNumber = 1) {
  return {.candidate = {.id = name, .sizeBytes = size},
          .destinationURL = Path("/home/anna/.local/share/Trash/files") / name,
          .restoreSourceIdentity = FileResourceIdentity{.systemFileNumber = fileNumber}};
}

MacTrashFollowUp followUp(std::int64_t movedBytes) {
  return *MacTrashFollowUp::of({.cleanedItems = {item("a", movedBytes)}}, {});
}

}  // namespace

TEST(MacTrashFollowUp, FollowsOnlyMovesInWhichAllWentToTheTrash) {
  const CleanResult result = {.cleanedItems = {item("a"), item("b"), item("c")}};
  ASSERT_TRUE(MacTrashFollowUp::of(result, {}));
  EXPECT_EQ(MacTrashFollowUp::of(result, {item("b")})->movedBytes(), 2 * gigabyte);

  CleanResult cancelled = result, failed = result, deleted = result;
  cancelled.wasCancelled = true;
  failed.failedItems = {{}};
  deleted.cleanedItems[1].destinationURL = {};
  for (const CleanResult& other : {cancelled, failed, deleted, CleanResult()})
    EXPECT_FALSE(MacTrashFollowUp::of(other, {}));
  EXPECT_FALSE(MacTrashFollowUp::of(result, result.cleanedItems));
}

TEST(MacTrashFollowUp, TellsAnEmptiedTrashFromADiskThatOnlyBecameEmptier) {
  struct Case {
    std::int64_t moved, drop;
    MacTrashBatchPresence presence;
    bool isEmptied;
  };
  for (const Case& each :
       {Case{5 * gigabyte, gigabyte, leftTrash, true}, Case{5 * gigabyte, gigabyte - 1, leftTrash, false},
        Case{100, 50, leftTrash, true}, Case{1, 0, leftTrash, false}, Case{1, 1, leftTrash, true},
        Case{100, 100, inTrash, false}, Case{100, 100, unknown, false}}) {
    MacTrashFollowUp batch = followUp(each.moved);
    batch.noteUsedBytesAtMove(20 * gigabyte, batch.id);
    batch.update(20 * gigabyte - each.drop, each.presence, batch.id);
    EXPECT_EQ(std::holds_alternative<MacTrashEmptied>(batch.stage()), each.isEmptied) << each.drop;
  }
}

TEST(MacTrashFollowUp, KeepsWhatItLearntAndHearsNothingThatWasMeantForAnother) {
  MacTrashFollowUp batch = followUp(100);
  const Uuid other = Uuid::random(), request = Uuid::random();
  batch.noteUsedBytesAtMove(1, other);
  batch.noteUsedBytesAtMove(1000, batch.id);
  batch.noteUsedBytesAtMove(5000, batch.id);
  batch.update(0, leftTrash, other);
  EXPECT_EQ(batch.stage(), MacTrashFollowUpStage(MacTrashBagged()));
  batch.update(900, leftTrash, batch.id);
  batch.update(2000, inTrash, batch.id);
  EXPECT_EQ(batch.stage(), MacTrashFollowUpStage(MacTrashEmptied{1000, 900}));

  batch.notePurgeFinished({.requestID = request}, batch.id);
  batch.notePurgeStarted(request, other);
  batch.notePurgeFinished({.requestID = request}, batch.id);
  EXPECT_FALSE(batch.purgeOutcome);
  batch.notePurgeStarted(request, batch.id);
  batch.notePurgeFinished({.requestID = other}, batch.id);
  batch.notePurgeFinished({.requestID = request, .freeBytesBefore = 1}, batch.id);
  batch.notePurgeFinished({.requestID = request, .freeBytesBefore = 2}, batch.id);
  EXPECT_EQ(batch.purgeOutcome->freeBytesBefore, 1);
}

TEST(MacTrashFollowUp, DoesNotTakeALaterItemForItsOwnWhenANameIsUsedAgain) {
  const MacTrashFollowUp batch = *MacTrashFollowUp::of({.cleanedItems = {item("a"), item("b")}}, {});
  const CleanResult later = {.cleanedItems = {item("b"), item("a", 7, 2)}};
  EXPECT_EQ(batch.batchItems(later), std::vector{item("b")});
  EXPECT_TRUE(batch.batchItems({}).empty());
}

TEST(MacTrashResultLines, TellAllThatHappenedAndNothingElse) {
  const TrashItem small = {.sizeBytes = 1 << 20};
  MacTrashPurgeOutcome outcome;
  EXPECT_TRUE(MacTrashResultLines::of(outcome, {AppLanguage::english}).lines().empty());

  outcome.result = {.requested = {small, small, small, small, small},
                    .purged = {small, small},
                    .leftAlone = {small},
                    .failed = {{.item = small, .interruption = TrashRemovalInterruption::stopped}},
                    .wasStopped = true};
  outcome.freeBytesBefore = 1 << 30;
  outcome.freeBytesAfter = std::int64_t{3} << 30;
  outcome.auditWriteFailed = true;
  EXPECT_EQ(MacTrashResultLines::of(outcome, {AppLanguage::english}).lines(),
            (std::vector<std::string>{
                "Stopped.", "Deleted 2 of 5 items, 2 MB", "Free space 1 GB → 3 GB",
                "Space actually freed can be less than the size deleted (snapshots, shared blocks).",
                "Left 1 item alone: already gone or changed.",
                "The item being deleted when you stopped may be partly deleted.",
                "Couldn't save a record of this deletion."}));
  EXPECT_EQ(MacTrashResultLines::of(outcome, {AppLanguage::korean}).deleted,
            "5개 가운데 2개, 2MB를 지웠어요");

  outcome = {.result = {.requested = {small},
                        .failed = {{.item = small},
                                   {.item = small},
                                   {.interruption = TrashRemovalInterruption::movedDuringRemoval}}}};
  EXPECT_EQ(
      MacTrashResultLines::of(outcome, {AppLanguage::english}).lines(),
      (std::vector<std::string>{"Couldn't delete 2 items. Some may be partly deleted.",
                                "Stopped deleting 1 item because it was moved. It may be partly deleted."}));
}
