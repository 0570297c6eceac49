#include <filesystem>
#include <gmock/gmock.h>

#include "TidewellUI/AutoClean/MacAutoCleanSettingsModel.h"
#include "TidewellUI/Check/MacCheckFindings.h"
#include "TidewellUI/Dashboard/MacCheckHistory.h"
#include "TidewellUI/Dashboard/MacCleanerDashboardView.h"
#include "TidewellUI/Dashboard/PauseInChanges.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/CustomScanFolderStore.h"
#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/Trash/MacTrashModel.h"
#include "TidewellUI/Wording/MacCheckDetailPage.h"
#include "desktop/Application.h"
#include "desktop/TestDesktop.h"
#include "foundation/FileStatus.h"
#include "foundation/Trash.h"
#include "testsupport/TestHome.h"
#include "views/ViewDriver.h"

using testing::Contains;
using testing::ContainsRegex;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

/// The dashboard over a home folder with one old cache, used as people use it.
class Dashboard : public testing::Test {
 protected:
  /// Of somebody who knows the program, with one cache.
  struct Home : TestHome {
    Home() {
      write(".cache/thumbnails/large/one.png", std::string(200'000, 'x'));
      setModified(path() / ".cache", {700'000'000});
      Settings::standard().set("tidewell.language", "en");
      Settings::standard().set(OnboardingCoversSeen::storageKey, "welcome,clean,agents,history,settings");
    }
  };

  void waitFor(std::string_view text) {
    ASSERT_TRUE(MainQueue::runUntil([&] { return driver_.has(text); })) << text << "\n" << driver_.readOut();
  }
  void check() {
    driver_.press("Check Storage");
    waitFor("Caches and logs, 196 KB");
  }
  void checkAndMoveToTrash() {
    check();
    dashboard_.moves.requestMoveToTrash(dashboard_.findings()->candidates());
    dashboard_.moves.performConfirmedMove();
    waitFor("Undo");
  }
  void writeSecondCache() const {
    home_.write(".cache/pip/http/one", std::string(90'000, 'y'));
    setModified(home_ / ".cache", {700'000'000});
  }
  void checkAndMoveTwoCaches() {
    writeSecondCache();
    driver_.press("Check Storage");
    waitFor("Move 284 KB to Trash");
    driver_.press("Move 284 KB to Trash");
    driver_.press("Move Selected to Trash");
    waitFor("Undo");
  }
  bool isCacheThere() const { return FileStatus::of(cache_).has_value(); }
  CleanerViewModel& cleaner() { return *dashboard_.models.cleanerViewModel; }

  const Home home_;
  TestDesktop desktop_;
  const Path cache_ = home_ / ".cache/thumbnails";
  MacDashboard dashboard_{MacCleanerDashboardDependencies::live(true)};
  ViewDriver driver_{MacCleanerDashboardView{&dashboard_}, {1240, 820}};
};

}  // namespace

TEST_F(Dashboard, LeadsFromACheckToTheTrashAndBack) {
  check();
  EXPECT_TRUE(MainQueue::runUntil([] { return MacCheckHistory::load().date.has_value(); }));
  EXPECT_THAT(driver_.announced(), Contains("Scan complete"));
  driver_.press("Move 196 KB to Trash");
  driver_.key("Return");
  EXPECT_TRUE(isCacheThere()) << "a second Return moves nothing";

  driver_.press("Move 196 KB to Trash");
  driver_.press("Move Selected to Trash");
  waitFor("Undo");
  EXPECT_FALSE(isCacheThere());
  EXPECT_THAT(driver_.announced(), Contains(HasSubstr("Trash")));

  driver_.press("Undo");
  waitFor("Caches and logs, 196 KB");
  EXPECT_TRUE(isCacheThere());
  EXPECT_EQ(driver_.focused(), "Caches and logs, 196 KB") << "where it came back to";
}

TEST_F(Dashboard, SpeaksOfNoCheckOfAnotherDisk) {
  const DiskCapacitySnapshot disk = *dashboard_.state->diskSnapshot;
  const auto saidAfterCheckOf = [&](const std::string& volume) {
    MacCheckHistory{
        .usedBytes = *disk.usedBytes() + 5'000'000'000, .volumeIdentifier = volume, .date = Date::now()}
        .save();
    return ViewDriver(MacCleanerDashboardView{&dashboard_}, {1240, 820}).readOut();
  };
  EXPECT_THAT(saidAfterCheckOf(disk.volumeIdentifier), HasSubstr("more free than last check"));
  EXPECT_THAT(saidAfterCheckOf("another"), Not(ContainsRegex("[Ll]ast check")));
}

TEST_F(Dashboard, GoesOnAtTheFirstRowWhereACheckChoosesNothing) {
  setModified(home_ / ".cache", Date::now() + 3600);  // Just written, however long the check takes.
  driver_.press("Check Storage");
  waitFor("Caches and logs, 196 KB");
  EXPECT_FALSE(driver_.find("Caches and logs").isOn.value());
  EXPECT_EQ(driver_.focused(), "Caches and logs");
  driver_.key("Tab");
  driver_.key("Return");
  waitFor("thumbnails, Changed today, 196 KB");
  driver_.key("Escape");
  EXPECT_EQ(driver_.focused(), "Caches and logs, 196 KB") << "where the way led in";
}

TEST_F(Dashboard, BeginsAnewWhereTheNextCheckBegins) {
  driver_.press("What else takes up space?");
  driver_.press("Clean");
  checkAndMoveToTrash();
  driver_.press("Back to start");
  EXPECT_EQ(driver_.focused(), "Check Storage");
}

TEST_F(Dashboard, KeepsTheFocusOnAGroupThatIsTicked) {
  check();
  const std::string group = "Caches and logs";
  for (const bool isOn : {false, true}) {
    driver_.press(group);
    EXPECT_EQ(driver_.find(group).isOn, isOn);
    EXPECT_EQ(driver_.focused(), group);
  }
}

TEST_F(Dashboard, SaysThatAMoveWasNotRecorded) {
  check();
  std::filesystem::remove_all((home_ / ".local/share/Tidewell").bytes());
  home_.write(".local/share/Tidewell", "where a folder should be");
  driver_.press("Move 196 KB to Trash");
  driver_.press("Move Selected to Trash");
  waitFor("Undo");
  EXPECT_TRUE(driver_.has("Couldn't save a record of what was just done.")) << driver_.readOut();
}

TEST_F(Dashboard, PutsBackWhatItCanAndSaysWhatWasMadeAnew) {
  checkAndMoveTwoCaches();
  const Path made = home_.write(".cache/thumbnails/new.png");  // As programs do at once.
  driver_.press("Undo");
  waitFor("Its program has made 1 item anew in the meantime; the old one stays in the Trash.");
  EXPECT_TRUE(driver_.has("196 KB, Moved to Trash"));
  EXPECT_TRUE(itemExists(home_ / ".cache/pip"));
  ASSERT_TRUE(MainQueue::runUntil([&] { return !driver_.has("Undo"); })) << "nothing can come back now";
  EXPECT_EQ(driver_.focused(), "Back to start") << "and never what deletes";

  Settings::standard().set("tidewell.language", "de");
  waitFor("1 Element wurde inzwischen von seinem Programm neu angelegt; das alte bleibt im Papierkorb.");
  Settings::standard().set("tidewell.language", "en");

  std::filesystem::remove_all(made.parent().bytes());
  Application::becameActive().changed();
  waitFor("Undo");
  driver_.press("Undo");
  waitFor("Caches and logs, 196 KB");
  EXPECT_TRUE(isCacheThere());
}

TEST_F(Dashboard, SaysNoLongerWhatAnUndoLeftInTheTrashOnceThatIsEmpty) {
  checkAndMoveTwoCaches();
  home_.write(".cache/thumbnails/new.png");
  driver_.press("Undo");
  const std::string left =
      "Its program has made 1 item anew in the meantime; the old one stays in the Trash.";
  waitFor(left);
  std::filesystem::remove_all((home_ / ".local/share/Trash/files/thumbnails").bytes());
  Application::becameActive().changed();
  waitFor("None of it is in the Trash anymore");
  EXPECT_FALSE(driver_.has(left));
}

TEST_F(Dashboard, KnowsOnThePageAfterAMoveThatTheTrashWasEmptied) {
  checkAndMoveTwoCaches();
  driver_.press("Trash");
  waitFor("thumbnails, 196 KB");
  std::filesystem::remove_all((home_ / ".local/share/Trash/files/thumbnails").bytes());
  driver_.press("Clean");
  waitFor("No longer in the Trash: 1 of 2");
  EXPECT_TRUE(driver_.has("88 KB, Moved to Trash"));
  EXPECT_EQ(driver_.tooltip("Undo"), "Restores the moved item.") << "and leaves nothing there";

  driver_.press("Trash");
  driver_.press("Clean");
  std::filesystem::rename((home_ / ".local/share/Trash/files/pip").bytes(), (home_ / ".cache/pip").bytes());
  Application::becameActive().changed();
  waitFor("None of it is in the Trash anymore");
  EXPECT_FALSE(driver_.has("Undo"));
}

TEST_F(Dashboard, FollowsAMoveThatEndsBehindAHiddenWindow) {
  check();
  driver_.press("Move 196 KB to Trash");
  driver_.press("Move Selected to Trash");
  driver_.setShown(false);
  ASSERT_TRUE(MainQueue::runUntil([&] { return dashboard_.state->trashFollowUp->has_value(); }));
  driver_.setShown(true);
  waitFor("Undo");
}

TEST_F(Dashboard, StopsACheckInWhicheverHalfItIs) {
  dashboard_.checkFlow->beginStorageCheck();
  EXPECT_EQ(dashboard_.checkFlow->checkPhase(), MacCheckPhase::scanningCleanup);
  dashboard_.models.stopScans();
  EXPECT_EQ(dashboard_.checkFlow->checkPhase(), MacCheckPhase::start);

  const auto& insights = *dashboard_.models.insightsViewModel;
  const auto stop = insights.phase.observe([this](auto, auto now) {
    if (now == MacInsightsViewModel::Phase::scanning) dashboard_.models.stopScans();
  });
  dashboard_.checkFlow->beginStorageCheck();
  ASSERT_TRUE(MainQueue::runUntil([&] { return *insights.lastScanWasCancelled; }));
  EXPECT_FALSE(insights.isBusy());
  EXPECT_EQ(dashboard_.checkFlow->checkPhase(), MacCheckPhase::result) << "the first half has its result";
}

TEST_F(Dashboard, ShowsWhatWasMovedWhenTheRestHadToStay) {
  writeSecondCache();
  driver_.press("Check Storage");
  waitFor("Move 284 KB to Trash");
  home_.write(".cache/thumbnails/new.png");
  driver_.press("Move 284 KB to Trash");
  driver_.press("Move Selected to Trash");
  waitFor("Moved 1 of 2 items to the Trash, 88 KB");
  EXPECT_TRUE(driver_.has("thumbnails: it has changed in the meantime"));
  EXPECT_TRUE(driver_.has("88 KB, Moved to Trash"));
  EXPECT_TRUE(isCacheThere());
  driver_.press("Undo");
  waitFor("Developer caches and builds, 88 KB");
  EXPECT_TRUE(itemExists(home_ / ".cache/pip"));
}

TEST_F(Dashboard, BeginsNothingBesideADeletionAndSaysSo) {
  check();
  const auto cleanup = dashboard_.models.ongoingWork->begin(FileWork::dailyCleanup);
  MainQueue::run();
  EXPECT_EQ(driver_.tooltip("Move 196 KB to Trash"), "Automatic cleanup is running…");
  EXPECT_ANY_THROW(driver_.press("Move 196 KB to Trash"));
  // A press that came a moment too late finds out the same.
  dashboard_.moves.requestMoveToTrash(dashboard_.findings()->candidates());
  waitFor("Nothing was moved because another task was running. Try again when it finishes.");
  EXPECT_FALSE(driver_.has("Move selected items to Trash?"));
}

TEST_F(Dashboard, SaysOnEachPageHowMuchLiesInTheTrash) {
  const auto waitForNote = [this](std::string_view size) {
    ASSERT_TRUE(MainQueue::runUntil([&] { return driver_.find("Trash").value == size; }))
        << size << "\n"
        << driver_.readOut();
  };
  waitForNote("");
  ASSERT_TRUE(Trash::ofHome().moveIn(home_.write("old download", std::string(90'000, 'd'))));
  Application::becameActive().changed();
  waitForNote("88 KB");
  check();
  waitForNote("88 KB");
  driver_.press("Move 196 KB to Trash");
  driver_.press("Move Selected to Trash");
  waitFor("Undo");
  waitForNote("284 KB");
  driver_.press("Delete from Trash");
  ASSERT_TRUE(MainQueue::runUntil([&] { return desktop_.alert.has_value(); }));
  desktop_.answerAlert("Delete");
  waitFor("Deleted. There's more in the Trash.");
  waitForNote("88 KB");

  driver_.press("Trash");
  driver_.press("Open Trash in Files");
  EXPECT_THAT(desktop_.openedFolders, ElementsAre(Trash::ofHome().folder())) << "to see what would go";
  ASSERT_TRUE(MainQueue::runUntil([&] { return driver_.find("Empty Trash").isEnabled; }));
  const Path left = Trash::ofHome().folder() / "old download";
  TrashLedgerEntry entry = {.trashPath = left.bytes()};
  const auto question = [&] {
    dashboard_.models.autoClean->state = AutoCleanState{.ledger = {entry}};
    driver_.press("Empty Trash");
    return desktop_.alert->message;
  };
  const auto saysWhatItMayHold = HasSubstr("moved there may hold files of yours");
  EXPECT_THAT(question(), Not(saysWhatItMayHold)) << "people have taken it out, and this is another one";
  desktop_.answerAlert("Cancel");
  entry.identity = FileResourceIdentity::of(left).value();
  EXPECT_THAT(question(), saysWhatItMayHold);
  desktop_.answerAlert("Cancel");
  entry.isOnlyOutput = entry.isLeftToUser = true;
  EXPECT_THAT(question(), Not(saysWhatItMayHold)) << "cleanup was turned off, and nothing else has changed";
  desktop_.answerAlert("Delete");
  ASSERT_TRUE(MainQueue::runUntil([&] { return driver_.readOut().contains("Deleted 1 item, 88 KB"); }));
  driver_.press("Clean");
  waitFor("Cleaned up. Time for a nap.");
  waitForNote("");
}

TEST_F(Dashboard, SeesWhatTheFileManagerDoesBesideIt) {
  checkAndMoveToTrash();
  const auto isInTrash = [&] { return !driver_.find("Trash").value.empty(); };
  ASSERT_TRUE(MainQueue::runUntil(isInTrash)) << driver_.readOut();
  for (const auto& entry : std::filesystem::directory_iterator(Trash::ofHome().folder().bytes()))
    std::filesystem::remove_all(entry.path());
  waitFor("Trash emptied");
  EXPECT_FALSE(isInTrash());
}

TEST(PauseInChanges, LooksOnceChangesPauseAndNowAndThenWhileTheyDoNot) {
  PauseInChanges changes;
  Date latest = {800'000'000};
  const auto ask = [&] { return changes.isTimeToLook(latest); };
  const auto askAfterChange = [&] { return changes.isTimeToLook(latest = latest + 2); };
  EXPECT_TRUE(ask());
  EXPECT_FALSE(ask());
  EXPECT_FALSE(askAfterChange());
  EXPECT_FALSE(askAfterChange());
  EXPECT_TRUE(ask());
  EXPECT_FALSE(ask());
  int looks = 0;
  for (int count = 0; count < 2 * PauseInChanges::asksWithoutPause; ++count) looks += askAfterChange();
  EXPECT_EQ(looks, 2);
  EXPECT_FALSE(ask());
}

TEST_F(Dashboard, DeletesNothingWhenOtherWorkHasBegunSinceTheQuestion) {
  checkAndMoveToTrash();
  ASSERT_TRUE(MainQueue::runUntil([&] { return dashboard_.models.trash->canPurgeMovedByYou(); }));
  driver_.press("Delete from Trash");
  ASSERT_TRUE(MainQueue::runUntil([&] { return desktop_.alert.has_value(); }));
  const auto cleanup = dashboard_.models.ongoingWork->begin(FileWork::dailyCleanup);
  desktop_.answerAlert("Delete");
  waitFor("Didn't delete: another task is running.");
  EXPECT_TRUE(itemExists(home_ / ".local/share/Trash/files/thumbnails"));
}

TEST_F(Dashboard, StopsNothingWithASecondPress) {
  using Phase = ManualCleanupModel::Phase;
  const auto expectFocusWhile = [this](Phase phase, const std::string& name) {
    const Phase before = *cleaner().phase;
    cleaner().phase = phase;
    EXPECT_TRUE(driver_.has("Cancel Operation"));
    EXPECT_EQ(driver_.focused(), name);
    cleaner().phase = before;
    driver_.settle();
  };
  const std::string move = "Move 196 KB to Trash";
  check();
  for (const bool isOnPageOfGroup : {false, true}) {
    if (isOnPageOfGroup) driver_.press("Caches and logs, 196 KB");
    driver_.press(move);
    driver_.press("Cancel");
    EXPECT_EQ(driver_.focused(), move);
    expectFocusWhile(Phase::cleaning,
                     isOnPageOfGroup ? "Moving selected items to Trash…" : "Move Selected to Trash");
  }
  driver_.press(move);
  driver_.press("Move Selected to Trash");
  waitFor("Undo");
  EXPECT_EQ(driver_.focused(), "Undo") << "and never what deletes";
  expectFocusWhile(Phase::restoring, "Undo");

  driver_.press("Trash");
  const std::string deleteAll = "Delete All, 1 item, 196 KB";
  waitFor(deleteAll);
  EXPECT_TRUE(driver_.has("1 item can be put back"));
  driver_.press(deleteAll);
  desktop_.answerAlert("Cancel");
  const auto deletion = dashboard_.models.ongoingWork->begin(FileWork::purge);
  dashboard_.models.trash->purge =
      MacTrashPurgeProgress{.scope = TrashPurgeScope::itemsMovedFromApp, .total = 1};
  EXPECT_TRUE(driver_.has("Stop"));
  EXPECT_EQ(driver_.focused(), deleteAll);
  EXPECT_FALSE(driver_.find(deleteAll).isEnabled);
  EXPECT_FALSE(driver_.has("1 item can be put back"));
  for (const auto scope : {TrashPurgeScope::itemsMovedFromApp, TrashPurgeScope::wholeTrash}) {
    dashboard_.models.trash->purge = MacTrashPurgeProgress{.scope = scope, .total = 1};
    driver_.press("Stop");
    EXPECT_EQ(driver_.focused(), "Stop");
    dashboard_.models.trash->purge = std::nullopt;
    EXPECT_EQ(driver_.focused(), "Undo") << "and never what deletes";
  }
}

TEST_F(Dashboard, ChecksAlsoWhenSomebodyPressesTwice) {
  driver_.pressTwice(driver_.find("Check Storage").bounds.center());
  waitFor("Caches and logs, 196 KB");
  EXPECT_TRUE(driver_.has("Move 196 KB to Trash"));
}

TEST_F(Dashboard, ChecksAllAnewFromThePageOfAGroupAndComesBackThere) {
  writeSecondCache();
  driver_.press("Check Storage");
  waitFor("Caches and logs, 196 KB");
  std::shared_ptr<const ScanReport> found;
  const auto offerToScanAgain = [&] {
    found = *cleaner().report;  // Its things are pointed to.
    cleaner().report = std::make_shared<const ScanReport>(found->replacingCandidates(
        found->candidates, {{SkippedItem::make(home_ / ".cache/closed", {ItemCause::noAccess, "closed"})}}));
  };
  const auto checkAgain = [&] {
    const Date before = (*dashboard_.models.insightsViewModel->report)->scannedAt;
    offerToScanAgain();
    driver_.press("Scan Again");
    ASSERT_TRUE(MainQueue::runUntil([&] {
      return dashboard_.checkFlow->checkPhase() == MacCheckPhase::result
             && (*dashboard_.models.insightsViewModel->report)->scannedAt > before;
    }));
  };
  driver_.press("Caches and logs, 196 KB");
  checkAgain();
  waitFor("thumbnails, 196 KB");
  EXPECT_TRUE(driver_.has("Back to Clean"));

  offerToScanAgain();
  for (int stop = 0; stop < 20 && driver_.focused() != "Scan Again"; ++stop) driver_.key("Tab");
  auto& firstHalf = cleaner().phase;
  auto& secondHalf = dashboard_.models.insightsViewModel->phase;
  const auto before = std::pair(*firstHalf, *secondHalf);
  const double wayBack = driver_.find("Back to Clean").bounds.x;
  firstHalf = ManualCleanupModel::Phase::scanning;  // A real one may be over before anybody looks.
  EXPECT_EQ(driver_.find("Back to Clean").bounds.x, wayBack);
  EXPECT_EQ(driver_.focused(), "Scanning safe default locations…") << "or a second press would stop it";
  driver_.key("Tab");
  EXPECT_EQ(driver_.focused(), "Cancel Operation");
  firstHalf = before.first;
  secondHalf = ManualCleanupModel::Phase::scanning;
  EXPECT_EQ(driver_.focused(), "Cancel Operation");
  EXPECT_TRUE(driver_.has("Looking for large and duplicate files"));
  secondHalf = before.second;
  driver_.press("Scan Again");
  dashboard_.models.stopScans();
  waitFor("thumbnails, 196 KB");

  std::filesystem::remove_all(cache_.bytes());
  checkAgain();
  waitFor("Developer caches and builds, 88 KB");
}

TEST_F(Dashboard, ListsOnEachPageWhatLiesInItsPlaceWhoeverMovedTheRest) {
  for (const char* file : {"manual.pdf", "tickets.pdf", "trip/old/film.mp4"})
    home_.write("Downloads/" + std::string(file), std::string(200'000, 'x'));
  setModified(home_ / "Downloads", Date::now() - 40 * 86'400.0);
  dashboard_.models.customFolderStore->folders = {CustomScanFolder::of(home_ / "Downloads").value()};
  driver_.press("Check Storage");
  waitFor("Downloads, 588 KB");

  MacInsightsViewModel& insights = *dashboard_.models.insightsViewModel;
  using Names = std::set<std::string>;
  const auto expectListed = [&](const Names& inAddedFolder, const Names& inDownloads, const char* after) {
    const auto areListed = [&] {
      Names found, files;
      for (const CleanupCandidate* each : checkCandidates(**cleaner().report, CleanupCategory::customFolder))
        found.insert(each->displayName);
      for (const FileInsight* each : (*insights.review)->files(MacInsightFileSection::downloads))
        files.insert(std::string(each->url.name()));
      return found == inAddedFolder && files == inDownloads;
    };
    EXPECT_TRUE(MainQueue::runUntil(areListed)) << after << "\n" << driver_.readOut();
  };
  expectListed({"manual.pdf", "tickets.pdf", "trip"}, {"manual.pdf", "tickets.pdf", "film.mp4"}, "the check");

  const auto moveFromDownloads = [&](const Names& names) {
    ASSERT_TRUE(
        MainQueue::runUntil([&] { return !dashboard_.models.ongoingWork->obstacle(FileWork::move); }));
    for (const FileInsight* each : (*insights.review)->files(MacInsightFileSection::downloads))
      if (names.contains(std::string(each->url.name()))) insights.toggleSelection({each->id});
    insights.moveSelectedToTrash(MacInsightFileSection::downloads);
  };
  moveFromDownloads({"manual.pdf", "film.mp4"});
  // A folder that was changed just now isn't offered.
  expectListed({"tickets.pdf"}, {"tickets.pdf"}, "a move from Downloads");
  insights.restore(MacTrashBatch::itemsOf((*insights.moves)->latest()));
  expectListed({"manual.pdf", "tickets.pdf"}, {"manual.pdf", "tickets.pdf", "film.mp4"}, "its undo");

  moveFromDownloads({"tickets.pdf"});
  expectListed({"manual.pdf"}, {"manual.pdf", "film.mp4"}, "another move");
  std::filesystem::rename((Trash::ofHome().folder() / "tickets.pdf").bytes(),
                          (home_ / "Downloads/tickets.pdf").bytes());
  // It's measured again after each move. That may begin only now, and see this before anybody looks.
  dashboard_.models.trash->refresh();
  expectListed({"manual.pdf", "tickets.pdf"}, {"manual.pdf", "tickets.pdf", "film.mp4"},
               "the file manager put it back");

  for (const CleanupCandidate* each : checkCandidates(**cleaner().report, CleanupCategory::customFolder))
    cleaner().setSelected(each->id, true);
  dashboard_.moves.requestMoveToTrash(checkCandidates(**cleaner().report, CleanupCategory::customFolder));
  dashboard_.moves.performConfirmedMove();
  expectListed({}, {"film.mp4"}, "a move from the added folder");
  std::filesystem::rename((Trash::ofHome().folder() / "manual.pdf").bytes(),
                          (home_ / "Downloads/manual.pdf").bytes());
  expectListed({"manual.pdf"}, {"manual.pdf", "film.mp4"}, "the file manager put back one of these");
  dashboard_.moves.restoreFollowUpItems();
  expectListed({"manual.pdf", "tickets.pdf"}, {"manual.pdf", "tickets.pdf", "film.mp4"},
               "an undo put back the other");

  // As the daily cleanup does it
  auto work = dashboard_.models.ongoingWork->begin(FileWork::dailyCleanup);
  MainQueue::run();
  std::filesystem::remove_all((home_ / "Downloads/trip").bytes());
  work = nullptr;
  expectListed({"manual.pdf", "tickets.pdf"}, {"manual.pdf", "tickets.pdf"}, "other work");

  std::filesystem::remove((home_ / "Downloads/manual.pdf").bytes());
  dashboard_.models.coordinator->openCheckDetail(MacCheckDetailPage::customFolders);
  expectListed({"tickets.pdf"}, {"tickets.pdf"}, "another program removed one, and people open a page");
}

TEST_F(Dashboard, DropsWhatWasMovedOnceItIsBack) {
  checkAndMoveToTrash();
  driver_.press("Trash");
  const std::string row = "thumbnails, 196 KB";
  waitFor(row);
  driver_.press("Select All");
  driver_.press("Undo");
  ASSERT_TRUE(MainQueue::runUntil([&] { return !driver_.has(row); }))
      << "it's no longer in the Trash, and the page says so";
  EXPECT_TRUE(isCacheThere());
}

TEST_F(Dashboard, SeesThatTheTrashWasEmptiedElsewhere) {
  checkAndMoveToTrash();
  driver_.press("Trash");
  const std::string row = "thumbnails, 196 KB";
  waitFor(row);
  driver_.press(row);
  std::filesystem::remove_all((home_ / ".local/share/Trash").bytes());
  Application::becameActive().changed();
  ASSERT_TRUE(MainQueue::runUntil([&] { return !driver_.has(row); }));
  EXPECT_TRUE(dashboard_.state->trashSelectedRowIDs->empty());
}

TEST_F(Dashboard, KeepsTheLongestNameOfASectionWholeInTheLargestText) {
  Settings::standard().set("tidewell.language", "ja");
  Settings::standard().set(textScaleStorageKey, "extraLarge");
  EXPECT_EQ(driver_.find("クリーンアップ").bounds.height, driver_.find("記録").bounds.height);
  Settings::standard().remove(textScaleStorageKey);
}

TEST_F(Dashboard, ComesBackToTheCheckWhenSomebodyAsksForIt) {
  driver_.press("Records");
  TidewellDashboardLaunchRequestStore::save(TidewellDashboardLaunchDestination::dashboard,
                                            Settings::standard());
  waitFor("Check Storage");
}

TEST_F(Dashboard, LetsPeopleLookIntoAGroupBeforeTheyMoveIt) {
  check();
  driver_.press("Caches and logs, 196 KB");
  waitFor("thumbnails, 196 KB");
  driver_.press("thumbnails, 196 KB");
  EXPECT_EQ(driver_.find("thumbnails, 196 KB").isOn, false);
  EXPECT_TRUE(cleaner().selectedIDs->empty());
  driver_.press("Clean");
  waitFor("Caches and logs, 196 KB");

  dashboard_.models.coordinator->openCheckDetail(MacCheckDetailPage::customFolders);
  waitFor("0 items found");
  cleaner().reset();
  waitFor("Ready to scan");
  driver_.press("Scan now");
  waitFor("0 items found");
}

TEST_F(Dashboard, SaysWhyAFolderIsNotAdded) {
  std::filesystem::remove_all((home_ / ".cache").bytes());
  dashboard_.models.coordinator->openCheckDetail(MacCheckDetailPage::customFolders);
  driver_.press("Scan now");
  waitFor("No cleanup candidates");
  home_.makeFolder("Library/Application Support/MobileSync/Backup");
  desktop_.folders = {home_ / "Library/Application Support/MobileSync/Backup"};
  // The check still looks for large files.
  ASSERT_TRUE(MainQueue::runUntil([&] { return driver_.find("Add Folder").isEnabled; }));
  driver_.press("Add Folder");
  EXPECT_TRUE(driver_.has("Device backup and update folders can’t be added as custom folders."));
}

TEST_F(Dashboard, SaysWhatCouldNotBeMovedAndWhy) {
  check();
  driver_.press("Caches and logs, 196 KB");
  home_.write(".cache/thumbnails/new.png");
  driver_.press("Move 196 KB to Trash");
  driver_.press("Move Selected to Trash");
  waitFor("Nothing was moved to the Trash.");
  EXPECT_TRUE(driver_.has("thumbnails: it has changed in the meantime"));
}

TEST_F(Dashboard, SaysWhatItCannotRead) {
  home_.write(".local/share/Tidewell/manual-trash-ledger.json", "{");
  home_.write(".local/share/Tidewell/cleanup-audit-log.json", "[{");
  driver_.press("Trash");
  waitFor(
      "The list of what you moved earlier can't be read, so only what was moved since the app was opened "
      "shows "
      "here. A new list begins once this file is fixed or removed: "
      "~/.local/share/Tidewell/manual-trash-ledger.json");
  driver_.press("Records");
  waitFor(
      "The cleanup history can't be read. The next cleanup starts a new one and keeps the old file beside "
      "it.");
}

TEST_F(Dashboard, RecordsWhatWasMoved) {
  home_.write(".cache/unknown/written just now");
  checkAndMoveToTrash();
  driver_.press("Records");
  ASSERT_TRUE(MainQueue::runUntil([&] {
    return driver_.readOut().contains("1 succeeded, 0 failed, 196 KB");
  })) << driver_.readOut();
  EXPECT_THAT(driver_.readOut(), HasSubstr("Skipped for safety"));

  desktop_.fileToSave = home_ / "history.csv";
  driver_.press("Export…");
  driver_.press("CSV");
  driver_.key("Return");
  ASSERT_TRUE(MainQueue::runUntil([&] { return !desktop_.selectedItems.empty(); }));
  EXPECT_THAT(contentOf(home_ / "history.csv"), Not(HasSubstr("thumbnails"))) << "paths are hidden at first";

  desktop_.fileToSave = home_ / "nowhere/history.csv";
  driver_.press("Export…");
  driver_.key("Return");
  waitFor("Export Failed");
}

TEST_F(Dashboard, IntroducesItselfOnceAndThenBeginsWithAThirdReturn) {
  Settings::standard().remove(OnboardingCoversSeen::storageKey);
  MacDashboard fresh(MacCleanerDashboardDependencies::live(true));
  ViewDriver driver(MacCleanerDashboardView{&fresh}, {1240, 820});
  EXPECT_TRUE(driver.has("What's using your space?"));
  EXPECT_FALSE(driver.has("Check Storage")) << "what lies behind can't be reached";
  driver.pressTwice(driver.find("Next").bounds.center());
  EXPECT_TRUE(driver.has("Get started")) << "a double click skips no page";
  driver.key("Escape");
  EXPECT_TRUE(driver.has("Check Storage"));
  EXPECT_EQ(Settings::standard().text(OnboardingCoversSeen::storageKey), "welcome,clean");
  driver.key("Return");
  EXPECT_TRUE(fresh.models.cleanerViewModel->isBusy()
              || (*fresh.models.cleanerViewModel->report)->hasCompletedScan);
  driver.key("Return");
  EXPECT_FALSE(*fresh.models.cleanerViewModel->lastScanWasCancelled) << "one Return too many stops nothing";
}

TEST_F(Dashboard, TellsWhatElseTakesUpSpaceAndLeadsBackToTheCheck) {
  driver_.press("What else takes up space?");
  waitFor("User caches, 196 KB, This app can clear it");
  driver_.press("Check Storage");
  waitFor("Caches and logs, 196 KB");
}

TEST_F(Dashboard, SpeaksOfMissingAccessWhereTheDesktopHasSettingsForIt) {
  check();
  dashboard_.state->fullDiskAccessStatus = MacFullDiskAccessStatus::needsReview;
  MainQueue::run();
  EXPECT_FALSE(driver_.has("Open Settings"));
  desktop_.hasSystemSettings = true;
  dashboard_.state->changed();
  waitFor("Turn on Full Disk Access to find more");
  driver_.press("Open Settings");
  EXPECT_THAT(desktop_.settingsPages, Contains(SystemSettings::Page::fullDiskAccess));
}

TEST_F(Dashboard, IntroducesAccessOnlyWhereItHasToBeGiven) {
  dashboard_.checkFlow->refreshFullDiskAccessStatus();
  EXPECT_TRUE(driver_.has("Check Storage")) << "this desktop gives it to every program";
  dashboard_.state->fullDiskAccessStatus = MacFullDiskAccessStatus::needsReview;
  waitFor("Skip for now");
  driver_.press("Skip for now");
  waitFor("Check Storage");
}

TEST_F(Dashboard, ChecksAnewWhatIsNoLongerHidden) {
  check();
  cleaner().ignoreCandidate((*cleaner().report)->candidates.front().id, CleanupIgnoreDuration::oneDay);
  driver_.press("Settings");
  driver_.press("Check Scope");
  driver_.press("Show Again, thumbnails");
  EXPECT_TRUE(driver_.has("No hidden cleanup candidates."));
  driver_.press("Clean");
  check();
}

TEST_F(Dashboard, SaysThatWhatWasHiddenMayBeBack) {
  Settings::standard().set(CleanupIgnoreStore::defaultStorageKey, Data{"["});
  MacDashboard fresh(MacCleanerDashboardDependencies::live(true));
  ViewDriver driver(MacCleanerDashboardView{&fresh}, {1240, 820});
  driver.press("Check Storage");
  ASSERT_TRUE(MainQueue::runUntil([&] {
    return driver.readOut().contains(
        "What you had hidden may be offered again, so nothing was chosen for you.");
  })) << driver.readOut();
  EXPECT_TRUE(fresh.models.cleanerViewModel->selectedIDs->empty());
}

TEST_F(Dashboard, LeadsFromAnEmptyResultToTheScopeOfTheCheck) {
  std::filesystem::remove_all(cache_.bytes());
  dashboard_.models.coordinator->openCheckDetail(MacCheckDetailPage::customFolders);
  driver_.press("Scan now");
  waitFor("Adjust Scope");
  driver_.press("Adjust Scope");
  EXPECT_TRUE(driver_.has("No custom folders added."));
}
