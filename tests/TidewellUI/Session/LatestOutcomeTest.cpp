/*
 * Presses buttons on the pages of a dashboard and checks on which of them the result can be read.
 * A press opens a page and begins some work, which ties the result to that page; ending the work
 * delivers it. Beginning anything new takes the old result away, except that undos which overlap
 * are added up and told when the last one ends.
 */
#include <gmock/gmock.h>

#include "TidewellUI/Session/LatestOutcome.h"
#include "TidewellUI/Wording/MacCheckDetailPage.h"
#include "testsupport/TestHome.h"

using Page = LatestOutcome::Page;

namespace {

/// What people have pressed on the pages of a dashboard, and what they read there.
class LatestOutcomes : public testing::Test {
 protected:
  static RestoreOutcome undo(OutcomeKind kind, std::int64_t done, std::int64_t failed) {
    return {{.kind = kind, .requestedCount = done + failed, .doneCount = done, .failedCount = failed}};
  }
  // The page has to be open before the work begins, because that is when its place is remembered.
  void press(const Page& page, FileWork work) {
    coordinator_->checkDetail = page;
    latest_.begin(work);
  }
  bool isTold(const Page& page) const { return latest_.on(page) != LatestOutcome::Outcome(); }

  const TestHome home_;
  Settings settings_{home_ / "settings.json"};
  const std::shared_ptr<MacDashboardCoordinator> coordinator_ =
      std::make_shared<MacDashboardCoordinator>(settings_);
  LatestOutcome latest_{coordinator_};
};

// The first is a default page, with no details named.
const Page clean, downloads = MacInsightFileSection::downloads, installers = MacInsightFileSection::security,
                  trash = MacCheckDetailPage::trash;

}  // namespace

TEST_F(LatestOutcomes, AreToldWhereTheButtonWasPressedUntilTheNextDeed) {
  const std::pair<FileWork, LatestOutcome::Outcome> deeds[] = {
      {FileWork::move, MoveOutcome::refused(OutcomeRefusal::busy)},
      {FileWork::restore, undo(OutcomeKind::done, 1, 0)},
      {FileWork::purge, MacTrashPurgeRefusal::otherWorkBusy}};
  for (const auto& [work, came] : deeds) {
    press(downloads, work);
    for (const Page& page : {clean, downloads, installers, trash})
      EXPECT_FALSE(isTold(page)) << "what came of the last one";
    // Someone goes to another page while the work is under way. The result still belongs to the
    // page where it was started.
    coordinator_->checkDetail = installers;
    latest_.end(came);
    EXPECT_TRUE(isTold(downloads));
    EXPECT_FALSE(isTold(installers));
    EXPECT_FALSE(isTold(clean));
    // The Trash page also tells of restores and purges begun elsewhere, but not of moves.
    EXPECT_EQ(isTold(trash), work != FileWork::move);
  }
  // Even a mere check clears away what came of the purge.
  press(clean, FileWork::check);
  EXPECT_FALSE(isTold(downloads));
}

TEST_F(LatestOutcomes, FollowPeopleToThePageAfterAMove) {
  press(MacCheckBundle::cachesAndLogs, FileWork::move);
  latest_.end(MoveOutcome::refused(OutcomeRefusal::busy));
  latest_.showOn(clean);
  EXPECT_TRUE(isTold(clean));
}

TEST_F(LatestOutcomes, AreOneSumOfAllUndosThatGoOnTogether) {
  press(clean, FileWork::restore);
  press(downloads, FileWork::restore);
  latest_.end(undo(OutcomeKind::done, 9, 0));
  EXPECT_FALSE(isTold(trash)) << "the other one still goes on";
  latest_.end(undo(OutcomeKind::nothing, 0, 1));
  // 9 done and 0 failed plus 0 done and 1 failed make 9 of 10, so a full success and a failure
  // together count as partial.
  for (const Page& page : {clean, downloads, trash})
    EXPECT_EQ(std::get<RestoreOutcome>(latest_.on(page)), undo(OutcomeKind::partial, 9, 1));

  // No undo is going on any more, so the sum starts again at 1 and not at 10.
  press(trash, FileWork::restore);
  latest_.end(undo(OutcomeKind::done, 1, 0));
  EXPECT_EQ(std::get<RestoreOutcome>(latest_.on(trash)), undo(OutcomeKind::done, 1, 0)) << "a new one";
}
