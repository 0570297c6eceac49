#include <filesystem>
#include <gmock/gmock.h>

#include "TidewellUI/Dashboard/MacCleanerDashboardView.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Records/MacRecordsExportSheet.h"
#include "TidewellUI/Session/MacDashboardCoordinator.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "desktop/TestDesktop.h"
#include "foundation/FileStatus.h"
#include "foundation/Trash.h"
#include "testsupport/TestHome.h"
#include "views/ViewDriver.h"

using enum MacInsightFileSection;
using testing::Contains;
using testing::SizeIs;

namespace {

/// Of somebody who knows the program.
struct Home : TestHome {
  Home() {
    Settings::standard().set("tidewell.language", "en");
    Settings::standard().set(OnboardingCoversSeen::storageKey, "welcome,clean,agents,history,settings");
  }
};

constexpr std::string_view manual = "manual.pdf, 196 KB, Caution, and Downloads item · modified 40 days ago";

void waitUntilShown(ViewDriver& driver, std::string_view text) {
  ASSERT_TRUE(MainQueue::runUntil([&] { return driver.has(text); })) << text << "\n" << driver.readOut();
}

/// The dashboard over a home folder with old downloads, after a check.
class InsightPages : public testing::Test {
 protected:
  InsightPages() {
    home_.write("Downloads/manual.pdf", std::string(200'000, 'm'));
    home_.write("Downloads/tickets.pdf", std::string(90'000, 't'));
    setModified(home_ / "Downloads", Date::now() - 40 * 86'400.0);
    driver_.press("Check Storage");
    waitFor("Downloads, 284 KB");
    wait([&] { return !insights().isBusy() && (*insights().report)->hasCompletedScan; });
  }

  static void wait(const std::function<bool()>& done) { ASSERT_TRUE(MainQueue::runUntil(done)); }
  void waitFor(std::string_view text) { waitUntilShown(driver_, text); }
  bool isThere(std::string_view name) const { return FileStatus::of(home_ / "Downloads" / name).has_value(); }
  void moveManual() {
    driver_.press("Move Selected to Trash");
    driver_.press("Move Selected to Trash");
    waitFor("Undo");
  }
  MacInsightsViewModel& insights() { return *dashboard_.models.insightsViewModel; }

  const Home home_;
  TestDesktop desktop_;
  MacDashboard dashboard_{MacCleanerDashboardDependencies::live(true)};
  ViewDriver driver_{MacCleanerDashboardView{&dashboard_}, {1240, 820}};
};

}  // namespace

TEST_F(InsightPages, LeadFromTheResultToTheTrashAndBack) {
  driver_.press("Downloads, 284 KB");
  EXPECT_TRUE(driver_.has("0 items will be moved to Trash · 0 bytes"));
  driver_.press(manual);
  EXPECT_TRUE(driver_.has("1 item will be moved to Trash · 196 KB"));
  driver_.key("Delete");
  EXPECT_TRUE(driver_.has("Move selected items to Trash?"));
  EXPECT_TRUE(
      driver_.has("This will move “manual.pdf” (196 KB) to Trash. Continue only after reviewing its path."));
  driver_.key("Return");
  EXPECT_TRUE(isThere("manual.pdf")) << "a second key moves nothing";

  moveManual();
  EXPECT_FALSE(isThere("manual.pdf"));
  EXPECT_FALSE(driver_.has(manual));
  EXPECT_THAT(driver_.announced(), Contains("Moved to Trash"));

  // What the page says is what the disk, the Trash and the history say.
  const MacTrashBatch& moved = *(*insights().moves)->latest();
  ASSERT_THAT(moved.items, SizeIs(1));
  const Path inTrash = *moved.items[0].destinationURL;
  EXPECT_EQ(inTrash, Trash::ofHome().folder() / "manual.pdf");
  EXPECT_EQ(FileStatus::of(inTrash)->allocatedSize, moved.bytes);
  const auto history = CleanupAuditStore(CleanupAuditStore::defaultFileURL()).loadEntries();
  ASSERT_THAT(history, SizeIs(1));
  EXPECT_EQ(history[0].affectedBytes, moved.bytes);

  driver_.press("Undo");
  waitFor(manual);
  EXPECT_TRUE(isThere("manual.pdf"));
  EXPECT_FALSE(driver_.has("Undo"));
}

TEST_F(InsightPages, CountWhatLiesInTheTrashAndSayThatItStillTakesSpace) {
  driver_.press("Downloads, 284 KB");
  driver_.press("Select All");
  moveManual();
  waitFor("Moved 2 items to the Trash");
  EXPECT_TRUE(driver_.has("Space frees up when you empty the Trash."));

  home_.write("Downloads/manual.pdf", "A new one");
  insights().lookAtTrash();
  wait([&] { return (*insights().moves)->latest()->restorableCount == 1; });
  waitFor("Moved 2 items to the Trash");
  home_.write("Downloads/tickets.pdf", "A new one");
  insights().lookAtTrash();
  wait([&] { return (*insights().moves)->latest()->restorableCount == 0; });
  MainQueue::run();
  EXPECT_FALSE(driver_.has("Moved 2 items to the Trash"));
}

TEST_F(InsightPages, LeadBackToTheirRowAfterAMove) {
  driver_.press("Downloads, 284 KB");
  driver_.press(manual);
  moveManual();
  driver_.press("Back to Clean");
  waitFor("Downloads, 88 KB");
  EXPECT_EQ(driver_.focused(), "Downloads, 88 KB");
}

TEST_F(InsightPages, HandWhatTheyMovedToTheTrashPage) {
  driver_.press("Downloads, 284 KB");
  driver_.press(manual);
  moveManual();
  driver_.press("Clean");
  waitFor("Downloads, 88 KB");
  driver_.press("Trash");
  const std::string row = "manual.pdf, 196 KB";
  waitFor(row);
  driver_.press(row);
  driver_.press("Undo");
  ASSERT_TRUE(MainQueue::runUntil([&] { return !driver_.has(row); })) << driver_.readOut();
  EXPECT_TRUE(isThere("manual.pdf"));
  EXPECT_THAT(*dashboard_.state->trashSelectedRowIDs, SizeIs(0))
      << "or it would be chosen when it's back there";
}

TEST_F(InsightPages, WaitForWhateverUsesTheSameFiles) {
  driver_.press("Downloads, 284 KB");
  driver_.press(manual);
  const auto check = dashboard_.models.ongoingWork->begin(FileWork::check);
  MainQueue::run();
  EXPECT_THROW(driver_.press("Move Selected to Trash"), std::exception);
  dashboard_.insightMoves.request(downloads);
  EXPECT_EQ(*dashboard_.state->pendingInsightSection, std::nullopt);
}

TEST_F(InsightPages, SayThatWhatPeopleWereAskedAboutHasGone) {
  driver_.press("Downloads, 284 KB");
  driver_.press(manual);
  driver_.press("Move Selected to Trash");
  std::filesystem::remove((home_ / "Downloads/manual.pdf").bytes());
  insights().lookAgain();
  wait([&] { return insights().selectedIDs->empty(); });
  MainQueue::run();
  EXPECT_TRUE(driver_.has("Move selected items to Trash?"));
  EXPECT_FALSE(driver_.readOut().contains("0 selected items")) << driver_.readOut();
  driver_.press("Move Selected to Trash");
  waitFor("Nothing was moved because the items you confirmed are no longer in the list.");
}

TEST_F(InsightPages, ExportWhatWasChosenOnThem) {
  driver_.press("Downloads, 284 KB");
  driver_.press(manual);
  desktop_.fileToSave = home_ / "files.json";
  using enum MacRecordsExportTarget;
  dashboard_.exports.run({insightScan, ScanResultExportFormat::json, ReportExportPrivacyMode::full});
  wait([&] { return !desktop_.selectedItems.empty(); });
  EXPECT_THAT(contentOf(*desktop_.fileToSave), testing::HasSubstr("\"selectedCount\": 1"));
}

TEST_F(InsightPages, ShowTheFolderOfAFileThatHasGone) {
  driver_.press("Downloads, 284 KB");
  // Not by its row, which a page that looks again takes away.
  dashboard_.reveals.reveal(home_ / "Downloads/gone.pdf");
  waitFor("Opened Parent Folder");
}

TEST_F(InsightPages, SayWhatGoesOnAndLetPeopleStopIt) {
  driver_.press("Downloads, 284 KB");
  for (const auto& [phase, title] :
       {std::pair(MacInsightsViewModel::Phase::cleaning, "Moving selected items to Trash…"),
        std::pair(MacInsightsViewModel::Phase::restoring, "Restoring items from Trash…")}) {
    insights().phase = phase;
    waitFor(title);
    EXPECT_TRUE(driver_.has("Back to Clean"));
  }
  insights().phase = MacInsightsViewModel::Phase::scanning;
  waitFor("Scanning storage insights…");
  driver_.press("Cancel Operation");
  waitFor("Start Insight Scan");
}

TEST_F(InsightPages, LeadToAScanWhenThereWasNone) {
  driver_.press("Downloads, 284 KB");
  insights().reset();
  waitFor("Storage Insight Scan");
  driver_.press("Start Insight Scan");
  waitFor(manual);
}

TEST(InsightPagesOfTheSandboxedEdition, AskForTheHomeFolderFirst) {
  const Home home;
  home.write("Downloads/manual.pdf", std::string(200'000, 'm'));
  setModified(home / "Downloads", Date::now() - 40 * 86'400.0);
  TestDesktop desktop;
  MacDashboard dashboard(MacCleanerDashboardDependencies::live(false));
  dashboard.models.coordinator->openCheckDetail(downloads);
  ViewDriver driver(MacCleanerDashboardView{&dashboard}, {1240, 820});
  driver.press("Select Home Folder");
  EXPECT_TRUE(driver.has("Grant Home Folder Access")) << "nothing was chosen";
  desktop.folders = {home.path()};
  driver.press("Select Home Folder");
  waitUntilShown(driver, manual);
}
