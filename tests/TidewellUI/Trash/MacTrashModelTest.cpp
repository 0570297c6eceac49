#include <filesystem>
#include <gtest/gtest.h>

#include "TidewellUI/Trash/MacTrashListProjection.h"
#include "TidewellUI/Trash/MacTrashModel.h"
#include "foundation/Files.h"
#include "foundation/Trash.h"
#include "testsupport/TestHome.h"

namespace {

namespace fs = std::filesystem;

/// A home folder with the model of its Trash.
class TrashModel : public testing::Test {
 protected:
  /// Moves a file to the Trash, as a cleanup does.
  CleanedItem moveToTrash(const std::string& name, const std::string& content = "content") {
    const Path file = home_.write(name, content);
    const Path trashed = Trash::ofHome().moveIn(file).value();
    CleanedItem item = {.candidate = CleanupCandidate::make({.url = file, .sizeBytes = 4096}),
                        .destinationURL = trashed,
                        .restoreSourceIdentity = FileResourceIdentity::of(trashed)};
    recorder().recordMoves({.cleanedItems = {item}}, CleanupAuditSource::cleanupDashboard, Date::now());
    return item;
  }
  ManualTrashLedgerRecorder recorder() const { return ManualTrashLedgerRecorder(store_); }

  /// Only looks, as after a move.
  void take(const std::vector<CleanedItem>& items) {
    bool isKnown = false;
    const auto looked = model_->list.observe([&](const auto&, const auto&) { isKnown = true; });
    model_->take({{MacTrashMoveOrigin::cleanup, {MacTrashBatch::of(items)}}});
    ASSERT_TRUE(MainQueue::runUntil([&] { return isKnown; }));
  }
  void refresh(const std::vector<CleanedItem>& items = {}) {
    take(items);
    bool isMeasured = false;
    const auto measured = model_->wholeTrash.observe(
        [&](const auto&, const auto& now) { isMeasured = now.kind != MacTrashSizeState::measuring; });
    model_->refresh();
    ASSERT_TRUE(MainQueue::runUntil([&] { return isMeasured; }));
  }
  void awaitMeasurement() {
    ASSERT_TRUE(MainQueue::runUntil([&] {
      return !ongoingWork_->isGoingOn(FileWork::purge)
             && model_->wholeTrash->kind != MacTrashSizeState::measuring;
    }));
  }
  MacTrashPurgeOutcome purge(const MacTrashPurgeRequest& request) {
    model_->startPurge(request);
    EXPECT_TRUE(MainQueue::runUntil([&] { return !model_->isRunInProgress(); }));
    awaitMeasurement();
    return std::get<MacTrashPurgeOutcome>(*latestOutcome_->outcome);
  }

  const TestHome home_;
  const ManualTrashLedgerStore store_{home_ / "state"};
  const CleanupAuditStore history_{home_ / "state/history.json"};
  const std::shared_ptr<OngoingFileWork> ongoingWork_ = std::make_shared<OngoingFileWork>();
  const std::shared_ptr<LatestOutcome> latestOutcome_ =
      std::make_shared<LatestOutcome>(std::make_shared<MacDashboardCoordinator>());
  std::unique_ptr<MacTrashModel> model_ = std::make_unique<MacTrashModel>(
      MacTrashModel::Dependencies{.auditStore = history_,
                                  .ledgerStore = store_,
                                  .runGuard = MacAutoCleanRunGuard([](bool) {}),
                                  .ongoingWork = ongoingWork_,
                                  .latestOutcome = latestOutcome_});
};

}  // namespace

TEST_F(TrashModel, TellsWhatTheUserMovedFromWhatOthersDid) {
  refresh();
  EXPECT_EQ(*model_->wholeTrash, (MacTrashSizeState{.kind = MacTrashSizeState::measured}))
      << "a Trash that nobody has used yet is an empty one";
  EXPECT_FALSE(model_->wholeTrashPurgeRequest());

  moveToTrash("mine");
  ASSERT_TRUE(Trash::ofHome().moveIn(home_.write("others")));
  refresh();
  EXPECT_EQ(model_->movedByYou->itemCount, 1);
  EXPECT_EQ(model_->wholeTrash->itemCount, 2);
  EXPECT_EQ(model_->movedByYouPurgeRequest()->items->size(), 1u);
}

TEST_F(TrashModel, NeverTakesALaterItemForTheOneThatHadItsName) {
  const CleanedItem mine = moveToTrash("report");
  const Path another = home_.write("report", "of somebody else");
  ASSERT_GT(fs::remove_all(mine.destinationURL->bytes()), 0u);
  Trash::ofHome().forget(*mine.destinationURL);
  const Path others = Trash::ofHome().moveIn(another).value();
  ASSERT_EQ(others, *mine.destinationURL) << "the name is used again";

  refresh({mine});
  EXPECT_EQ(model_->movedByYou->itemCount, 0);
  EXPECT_EQ(purge(*model_->purgeRequest(*MacTrashBatch::of({mine}))).leftAloneCount, 1);
  EXPECT_TRUE(FileStatus::of(others));
  EXPECT_FALSE(model_->movedByYouPurgeRequest());
  EXPECT_TRUE(store_.load()->empty()) << "what has gone leaves the ledger";
  EXPECT_TRUE((*model_->list)->thisRunRows.empty()) << "and nobody can put the other one back in its place";

  EXPECT_EQ(purge(*model_->purgeRequest(*MacTrashBatch::of({mine}))).leftAloneCount, 1);
  EXPECT_TRUE(FileStatus::of(others));
}

TEST_F(TrashModel, TellsAnItemFromAnEarlierOneOfThisRunThatHadItsName) {
  const CleanedItem earlier = moveToTrash("logs", "earlier");
  ASSERT_GT(fs::remove_all(earlier.destinationURL->bytes()), 0u);
  Trash::ofHome().forget(*earlier.destinationURL);
  const CleanedItem later = moveToTrash("logs", "later");
  ASSERT_EQ(later.destinationURL, earlier.destinationURL);

  refresh({earlier, later});
  EXPECT_EQ(model_->movedByYou->itemCount, 1);
  const auto request = model_->purgeRequest(*MacTrashBatch::of({earlier, later}));
  ASSERT_TRUE(request);
  const MacTrashPurgeOutcome outcome = purge(*request);
  EXPECT_EQ(outcome.deletedCount, 1);
  EXPECT_EQ(outcome.leftAloneCount, 1);
}

TEST_F(TrashModel, KnowsMoreOfThisRunThanTheLedgerHolds) {
  const CleanedItem item = moveToTrash("item");
  std::vector<CleanedItem> moved = {item};
  for (size_t number = 0; number < ManualTrashLedger::maximumEntryCount; ++number) {
    moved.push_back(item);
    moved.back().destinationURL = home_.write(".local/share/Trash/files/" + std::to_string(number));
    moved.back().restoreSourceIdentity = FileResourceIdentity::of(*moved.back().destinationURL);
  }
  refresh(moved);
  EXPECT_EQ(model_->purgeRequest(*MacTrashBatch::of(moved))->items->size(), moved.size());
}

TEST_F(TrashModel, DeletesWhatWasMovedAMomentAgoBeforeItIsMeasured) {
  const CleanedItem item = moveToTrash("item");
  const auto request = model_->purgeRequest(*MacTrashBatch::of({item}));
  ASSERT_TRUE(request);
  EXPECT_EQ(request->items->front().sizeBytes, 4096);
  EXPECT_EQ(purge(*request).deletedCount, 1);
  EXPECT_FALSE(FileStatus::of(*item.destinationURL));
}

TEST_F(TrashModel, KeepsWhatIsKnownWhileItLooksAgain) {
  refresh({moveToTrash("item")});
  model_->refresh();
  EXPECT_TRUE(model_->wholeTrashPurgeRequest()) << "a click on \"Empty Trash\" isn't lost";
  EXPECT_TRUE(model_->movedByYouPurgeRequest());
  EXPECT_FALSE(ongoingWork_->obstacle(FileWork::purge)) << "the window has only come forward";
}

TEST_F(TrashModel, ListsWhatWasMovedWithoutMeasuringTheRest) {
  const CleanedItem item = moveToTrash("item");
  take({item});
  EXPECT_EQ(model_->wholeTrash->kind, MacTrashSizeState::notMeasured);
  EXPECT_EQ((*model_->list)->restorableCount, 1);
  EXPECT_EQ(purge(*model_->movedByYouPurgeRequest()).deletedCount, 1);
}

TEST_F(TrashModel, IsBusyUntilItOffersNothingThatHasGone) {
  const CleanedItem deleted = moveToTrash("deleted"), back = moveToTrash("back"),
                    stays = moveToTrash("stays");
  refresh({deleted, back, stays});
  model_->startPurge(*model_->purgeRequest(*MacTrashBatch::of({deleted})));
  ASSERT_TRUE(MainQueue::runUntil([&] { return !ongoingWork_->isGoingOn(FileWork::purge); }));
  EXPECT_EQ((*model_->list)->thisRunRows.size(), 2u);

  auto undo = ongoingWork_->begin(FileWork::restore);
  fs::rename(back.destinationURL->bytes(), back.candidate.url.bytes());
  model_->take({{MacTrashMoveOrigin::cleanup, {MacTrashBatch::of({stays})}}});
  undo = nullptr;
  EXPECT_FALSE(model_->wholeTrashPurgeRequest()) << "it would ask about what is back in its place";
  ASSERT_TRUE(MainQueue::runUntil([&] { return !ongoingWork_->isGoingOn(FileWork::restore); }));
  EXPECT_EQ((*model_->list)->thisRunRows.size(), 1u);
  awaitMeasurement();
  EXPECT_EQ(model_->wholeTrash->itemCount, 1);
}

TEST_F(TrashModel, IsMeasuredAgainAfterWorkOfOthersOnceSomebodyHasAsked) {
  const auto workOfOthers = [this](const std::string& name) {
    const auto work = ongoingWork_->begin(FileWork::dailyCleanup);
    MainQueue::run();
    ASSERT_TRUE(Trash::ofHome().moveIn(home_.write(name)));
  };
  workOfOthers("first");
  MainQueue::run();
  EXPECT_EQ(model_->wholeTrash->kind, MacTrashSizeState::notMeasured);
  refresh();
  EXPECT_EQ(model_->wholeTrash->itemCount, 1);
  workOfOthers("second");
  EXPECT_TRUE(MainQueue::runUntil([&] { return model_->wholeTrash->itemCount == 2; }));
}

TEST_F(TrashModel, DeletesWhatWasAskedForAndNothingElse) {
  const CleanedItem first = moveToTrash("first"), second = moveToTrash("second");
  refresh({first, second});
  const auto request = model_->purgeRequest(*MacTrashBatch::of({first, first}));
  ASSERT_TRUE(request);
  const MacTrashPurgeOutcome outcome = purge(*request);
  EXPECT_EQ(outcome.requestID, request->id);
  EXPECT_EQ(outcome.deletedCount, 1);
  EXPECT_TRUE(outcome.freeBytesBefore);
  EXPECT_FALSE(outcome.auditWriteFailed);
  EXPECT_FALSE(FileStatus::of(*first.destinationURL));
  EXPECT_TRUE(FileStatus::of(*second.destinationURL));

  EXPECT_EQ(model_->wholeTrash->itemCount, 1) << "measured anew by itself";
  EXPECT_EQ(store_.load()->size(), 1u);
  EXPECT_EQ(history_.loadEntries().front().trigger, CleanupAuditTrigger::manualTrashPurge);
}

TEST_F(TrashModel, TellsOfNoOtherDiskHowMuchIsFree) {
  const Path file("/dev/shm/pebblo-test-" + std::to_string(getpid()));
  if (!files::writeNew(file, "content")) GTEST_SKIP() << "there is no other disk here";
  const Path trashed = Trash::holding(file).value().moveIn(file).value();
  const CleanedItem item = {.candidate = CleanupCandidate::make({.url = file, .sizeBytes = 4096}),
                            .destinationURL = trashed,
                            .restoreSourceIdentity = FileResourceIdentity::of(trashed)};
  const MacTrashPurgeOutcome outcome = purge(*model_->purgeRequest(*MacTrashBatch::of({item})));
  EXPECT_EQ(outcome.deletedCount, 1);
  EXPECT_FALSE(outcome.freeBytesBefore) << "it would stand beside what is free at home";
}

TEST_F(TrashModel, LeavesAloneWhatSomebodyElseEmptiedMeanwhile) {
  const CleanedItem item = moveToTrash("item");
  refresh({item});
  const auto request = model_->wholeTrashPurgeRequest();
  ASSERT_GT(fs::remove_all(item.destinationURL->bytes()), 0u);
  const MacTrashPurgeOutcome outcome = purge(*request);
  EXPECT_EQ(outcome.leftAloneCount, 1);
  EXPECT_EQ(model_->wholeTrash->itemCount, 0) << "no old size stays on the page";
  EXPECT_TRUE(store_.load()->empty());
}

TEST_F(TrashModel, RefusesWhatCannotBeStartedNow) {
  const CleanedItem item = moveToTrash("item");
  refresh({item});
  const MacTrashPurgeRequest request = *model_->wholeTrashPurgeRequest();
  const auto refusal = [&](const MacTrashPurgeRequest& wish) {
    model_->startPurge(wish);
    return std::get<MacTrashPurgeRefusal>(*latestOutcome_->outcome);
  };
  EXPECT_EQ(refusal({}), MacTrashPurgeRefusal::nothingToDelete);
  model_->startPurge(request);
  EXPECT_EQ(refusal(request), MacTrashPurgeRefusal::alreadyPurging);
  ASSERT_TRUE(MainQueue::runUntil([&] { return !model_->isRunInProgress(); }));
  EXPECT_EQ(std::get<MacTrashPurgeOutcome>(*latestOutcome_->outcome).deletedCount, 1);
  awaitMeasurement();
}

TEST_F(TrashModel, AStopBeforeTheFirstItemLeavesNoRecord) {
  refresh({moveToTrash("item")});
  model_->runGuard().requestStop();
  const MacTrashPurgeOutcome outcome = purge(*model_->wholeTrashPurgeRequest());
  EXPECT_TRUE(outcome.wasStopped);
  EXPECT_FALSE(outcome.auditWriteFailed);
  EXPECT_TRUE(history_.loadEntries().empty());
  EXPECT_EQ(model_->wholeTrash->itemCount, 1);
}

TEST_F(TrashModel, GoesOnWithADeletionWhenThePageHasGone) {
  const CleanedItem item = moveToTrash("item");
  refresh({item});
  model_->startPurge(*model_->wholeTrashPurgeRequest());
  model_.reset();
  ASSERT_TRUE(MainQueue::runUntil([&] { return history_.loadEntries().size() == 1; }));
  EXPECT_FALSE(FileStatus::of(*item.destinationURL));
}

TEST_F(TrashModel, CountsThisRunsItemsWithoutALedger) {
  const CleanedItem item = moveToTrash("item");
  ASSERT_GT(fs::remove_all(store_.directory.bytes()), 0u);
  refresh({item});
  EXPECT_EQ(model_->movedByYou->itemCount, 1);
  CleanedItem unknown = item;
  unknown.restoreSourceIdentity = {};
  refresh({unknown});
  EXPECT_EQ(model_->movedByYou->itemCount, 0);
  EXPECT_EQ((*model_->list)->thisRunRows.at(0).state, TrashedState::unidentified);
}

TEST_F(TrashModel, ListsTheLatestFirstAndSumsUpWhatIsOlder) {
  const CleanedItem old = moveToTrash("old"), file10 = moveToTrash("file10"), file9 = moveToTrash("file9");
  MacTrashMovedByYouList movedByYou;
  for (const CleanedItem& item : {old, file10, file9})
    movedByYou.things.emplace(item.trashItem().key(), MacTrashMovedByYouList::Thing{item.trashItem()});
  const MacTrashMovesOfThisRun moves = {
      {MacTrashMoveOrigin::cleanup, {MacTrashBatch::of({file10})}},
      {MacTrashMoveOrigin::insights, {MacTrashBatch::of({file9}), MacTrashBatch::of({file10})}}};
  const auto names = [&](const ManualTrashLedgerLoad& ledger) {
    const auto list = MacTrashListProjection::of(moves, ledger, movedByYou);
    EXPECT_EQ(list.earlier->count, 1);
    std::string joined;
    for (const MacTrashListRow& row : list.thisRunRows) joined += row.item.candidate.displayName + " ";
    return joined;
  };
  EXPECT_EQ(names(store_.load()), "file9 file10 ") << "by the ledger's dates";
  EXPECT_EQ(names(std::nullopt), "file10 file9 ") << "else by their place in the move";
}
