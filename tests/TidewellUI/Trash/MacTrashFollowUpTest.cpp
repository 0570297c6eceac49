#include <filesystem>
#include <gmock/gmock.h>

#include "TidewellUI/Trash/MacTrashFollowUp.h"
#include "TidewellUI/Trash/MacTrashResultLines.h"
#include "foundation/Trash.h"
#include "testsupport/TestHome.h"

using testing::SizeIs;

namespace {

/// Things that were really moved from a home folder to its Trash.
struct Moved {
  std::vector<CleanedItem> move(std::initializer_list<const char*> names) const {
    std::vector<CleanedItem> items;
    for (const char* name : names) {
      const Path place = home.write(std::string("caches/") + name);
      const Path inTrash = Trash::ofHome().moveIn(place).value();
      items.push_back({.candidate = CleanupCandidate::make({.url = place, .sizeBytes = 10}),
                       .destinationURL = inTrash,
                       .restoreSourceIdentity = FileResourceIdentity::of(inTrash)});
    }
    return items;
  }

  const TestHome home;
};

}  // namespace

TEST(MacTrashFollowUp, KnowsWhatIsInTheTrashWhatIsBackAndWhatIsGone) {
  const Moved moved;
  auto followUp = *MacTrashFollowUp::of(MacTrashBatch::of(moved.move({"stays", "taken", "back", "deleted"})));
  EXPECT_EQ(followUp.stage(), MacTrashFollowUpStage(MacTrashBagged()));
  const auto look = [&] { followUp.update(MacTrashBatchLook::at(followUp.batch)); };
  const auto before = followUp.batch;
  look();
  EXPECT_EQ(followUp.batch, before) << "nothing has changed, and so nobody copies thousands of things";

  const Path trash = Trash::ofHome().folder();
  std::filesystem::rename((trash / "back").bytes(), (moved.home / "caches/back").bytes());
  std::filesystem::remove((trash / "deleted").bytes());
  moved.home.write("caches/taken", "a new one");
  look();
  EXPECT_THAT(followUp.batch->items, SizeIs(2));
  EXPECT_EQ(followUp.batch->bytes, 20);
  EXPECT_EQ(followUp.backCount, 1);
  EXPECT_EQ(followUp.restorableCount(), 1);

  std::filesystem::remove_all(trash.bytes());
  std::filesystem::create_directory(trash.bytes());
  look();
  EXPECT_EQ(followUp.stage(), MacTrashFollowUpStage(MacTrashEmptied{1, 3}))
      << "whatever the free space of the disk does";
}

TEST(MacTrashFollowUp, TakesOutWhatWasPutBack) {
  const Moved moved;
  const auto items = moved.move({"a", "b"});
  auto followUp = *MacTrashFollowUp::of(MacTrashBatch::of(items));
  const auto late = MacTrashBatchLook::at(followUp.batch);
  followUp.noteRestored({items[0]});
  followUp.update(late);
  EXPECT_THAT(followUp.batch->items, SizeIs(1)) << "a look from before the restore is no news";
  EXPECT_EQ(followUp.backCount, 1);
  EXPECT_FALSE(MacTrashFollowUp::of(MacTrashBatch::of({CleanedItem()}))) << "it was deleted, not moved";
}

TEST(MacTrashFollowUp, HearsOnlyOfItsOwnDeletion) {
  const Moved moved;
  auto batch = *MacTrashFollowUp::of(MacTrashBatch::of(moved.move({"a"})));
  const Uuid other = Uuid::random(), request = Uuid::random();
  batch.notePurgeFinished({.requestID = request});
  EXPECT_FALSE(batch.purgeOutcome);
  batch.notePurgeStarted(request);
  batch.notePurgeFinished({.requestID = other});
  batch.notePurgeFinished({.requestID = request, .freeBytesBefore = 1});
  batch.notePurgeFinished({.requestID = request, .freeBytesBefore = 2});
  EXPECT_EQ(batch.purgeOutcome->freeBytesBefore, 1);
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
                        .failed = {{.item = {.url = Path("/trash/photos")}, .cause = ItemCause::noAccess},
                                   {.item = {.url = Path("/trash/notes")},
                                    .remainingIdentity = FileResourceIdentity()},
                                   {.interruption = TrashRemovalInterruption::movedDuringRemoval}}}};
  EXPECT_EQ(
      MacTrashResultLines::of(outcome, {AppLanguage::english}).lines(),
      (std::vector<std::string>{"Couldn't delete 2 items. Some may be partly deleted.",
                                "photos: no permission", "notes: only a part of it could be deleted",
                                "Stopped deleting 1 item because it was moved. It may be partly deleted."}));
}
