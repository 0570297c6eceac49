#include <gtest/gtest.h>

#include "TidewellUI/Trash/MacTrashFollowUp.h"
#include "TidewellUI/Trash/MacTrashResultLines.h"

TEST(MacTrashFollowUp, TellsOfADeletionThatTookTheBatch) {
  const CleanedItem item = {.destinationURL = Path("/trash/item")};
  const auto left = MacTrashBatch::of({item, item});
  const auto gone = MacTrashBatch::without(left, {}, {item.trashItem().key()});
  const Uuid ofBatch = Uuid::random(), ofWholeTrash = Uuid::random();
  const auto isTold = [&](const Uuid& request, std::int64_t deleted, const MacTrashBatch& batch,
                          std::int64_t countInTrash = 0) {
    const MacTrashFollowUp followUp = {
        .purgeRequestID = ofBatch,
        .purgeOutcome =
            MacTrashPurgeOutcome{.requestID = request, .requestedCount = 2, .deletedCount = deleted}};
    return std::holds_alternative<MacTrashPurgeOutcome>(followUp.stage(batch, {.itemCount = countInTrash}));
  };
  EXPECT_TRUE(isTold(ofBatch, 1, *left));
  EXPECT_FALSE(isTold(ofBatch, 1, *gone)) << "what it had left has gone since";
  EXPECT_TRUE(isTold(ofBatch, 2, *gone));
  EXPECT_TRUE(isTold(ofWholeTrash, 1, *gone, 1));
  EXPECT_FALSE(isTold(ofWholeTrash, 1, *gone)) << "somebody else has emptied the rest";
  EXPECT_TRUE(isTold(ofWholeTrash, 2, *gone));
  EXPECT_FALSE(isTold(ofWholeTrash, 2, *left)) << "the batch lies on another disk";
}

TEST(MacTrashResultLines, TellAllThatHappenedAndNothingElse) {
  const TrashItem small = {.sizeBytes = 1 << 20};
  MacTrashPurgeOutcome outcome;
  EXPECT_TRUE(MacTrashResultLines::of(outcome, {AppLanguage::english}).lines().empty());

  outcome = MacTrashPurgeOutcome::of(
      {.requested = {small, small, small, small, small},
       .purged = {small, small},
       .leftAlone = {small},
       .failed = {{.item = small, .interruption = TrashRemovalInterruption::stopped}},
       .wasStopped = true});
  outcome.freeBytesBefore = 1 << 30;
  outcome.diskAfter.freeBytes = std::int64_t{3} << 30;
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

  const TrashItem onOtherDisk = {.url = Path("/proc/.Trash-1000/files/film"), .sizeBytes = 1 << 20};
  outcome = MacTrashPurgeOutcome::of({.requested = {onOtherDisk}, .purged = {onOtherDisk}});
  EXPECT_EQ(MacTrashResultLines::of(outcome, {AppLanguage::english}).lines(),
            (std::vector<std::string>{"Deleted 1 item, 1 MB",
                                      "Deleting what lies on another disk (proc) makes room there, not on "
                                      "the disk of your home folder."}));

  outcome = MacTrashPurgeOutcome::of(
      {.requested = {small},
       .failed = {{.item = {.url = Path("/trash/photos")}, .cause = ItemCause::noAccess},
                  {.item = {.url = Path("/trash/notes")},
                   .reason = "partially removed; entry is on another volume",
                   .isPartlyDeleted = true},
                  {.interruption = TrashRemovalInterruption::movedDuringRemoval}}});
  outcome.freeBytesBefore = std::int64_t{60} << 30;
  outcome.diskAfter.freeBytes = *outcome.freeBytesBefore - 4096;  // Other programs go on writing.
  EXPECT_EQ(
      MacTrashResultLines::of(outcome, {AppLanguage::english}).lines(),
      (std::vector<std::string>{"Couldn't delete 2 items. Some may be partly deleted.",
                                "photos: no permission", "notes: Another disk is mounted in it",
                                "Stopped deleting 1 item because it was moved. It may be partly deleted."}));

  outcome = MacTrashPurgeOutcome::of(
      {.requested = {small},
       .failed = {{.item = {.url = Path("/trash/film")}, .cause = ItemCause::diskMissing},
                  {.item = {.url = Path("/trash/disk")},
                   .reason = "entry removal failed (NSPOSIXErrorDomain 16)"}}});
  EXPECT_EQ(
      MacTrashResultLines::of(outcome, {AppLanguage::english}).lines(),
      (std::vector<std::string>{"Couldn't delete 2 items.", "film: its disk isn't there, or can't be read",
                                "disk: Device or resource busy"}))
      << "they are whole";
}
