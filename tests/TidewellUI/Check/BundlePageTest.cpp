#include <gmock/gmock.h>

#include "TestReport.h"
#include "TidewellUI/Check/MacCheckBundleDetailView.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

using enum CleanupCategory;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr TidewellCopy copy = {AppLanguage::english};

MacCheckBundleCandidateLine line(const CleanupCandidate& candidate, const TidewellCopy& language = copy,
                                 bool hasCompletedScan = true) {
  const auto report = std::make_shared<ScanReport>(ScanReport{
      .scannedAt = TestReport::scannedAt, .candidates = {candidate}, .hasCompletedScan = hasCompletedScan});
  const auto findings = std::make_shared<MacCheckFindings>(report, nullptr, MacAppCacheLookState::looked);
  return MacCheckBundleCandidateLines::of(findings, *checkBundle(candidate), {candidate.id}, language)
      .lineAt(0);
}

/// The page of the caches and logs with a small and a large one, of which the small one is chosen.
struct Page {
  std::vector<std::string> asked = {};
  TestReport report = {};
  MacCheckBundleDetailFacts facts;
  ViewDriver driver{View(), {700, 500}};

  Page() {
    const std::string small = report.add(userCaches, ".cache/small", 1).id;
    report.add(userCaches, ".cache/large", 9);
    facts = MacCheckBundleDetailFacts::of(std::make_shared<MacCheckFindings>(report.findings()),
                                          MacCheckBundle::cachesAndLogs, {small}, copy);
    show();
  }

  void show() {
    const auto name = [](const std::string& id) { return " " + std::string(Path(id).name()); };
    const MacCheckCandidateActions candidate = {
        .onToggle = [=, this](const std::string& id) { asked.push_back("toggle" + name(id)); },
        .onReveal = [=, this](const std::string& id) { asked.push_back("show" + name(id)); },
        .ignoreDurations = [](const std::string&) { return std::vector{CleanupIgnoreDuration::oneDay}; },
        .onIgnore = [=, this](const std::string& id,
                              CleanupIgnoreDuration) { asked.push_back("hide" + name(id)); }};
    driver.show(MacCheckBundleDetailView{facts,
                                         {.onBack = [this] { asked.push_back("back"); },
                                          .onToggleAll = [this] { asked.push_back("all"); },
                                          .onMove = [this] { asked.push_back("move"); },
                                          .candidate = candidate},
                                         copy}
                | tidewellLook({TidewellAppearanceMode::light, TidewellTextScale::standard, copy.language}));
  }
};

}  // namespace

TEST(MacCheckBundleCandidateLine, SaysWhoseACandidateIsWhereItsNameDoesNot) {
  const auto title = [](CleanupCategory category, std::string_view place,
                        const TidewellCopy& language = copy) {
    return line(TestReport::candidate(category, place, 1), language).title;
  };
  EXPECT_EQ(title(packageManagerCaches, ".npm/_cacache"), "_cacache (npm)");
  EXPECT_EQ(title(packageManagerCaches, ".cache/pip"), "pip");
  EXPECT_EQ(title(userCaches, ".npm/_cacache"), "_cacache");
  EXPECT_EQ(title(simulatorCaches, "anywhere"), "anywhere (Simulator)");
  EXPECT_EQ(title(buildArchives, "Library/Developer/Xcode/Archives/2024", {AppLanguage::korean}),
            "2024 (Xcode 아카이브)");

  CleanupCandidate cache = TestReport::candidate(appContainerCaches, ".var/app/com.example.Notes/cache", 1);
  cache.appCacheContext =
      AppCacheContext::ofContainer(AppCacheContainerKind::appContainer, "com.example.Notes");
  EXPECT_EQ(line(cache).title, "cache (Notes)");
  cache.appCacheContext->matchedRunningDisplayName = "My Notes";
  EXPECT_EQ(line(cache).title, "cache (My Notes)");
  cache.appCacheContext->matchedRunningDisplayName = "";
  EXPECT_EQ(line(cache).title, "cache");
}

TEST(MacCheckBundleCandidateLine, WarnsOfTheGravestThingFirst) {
  CleanupCandidate candidate = TestReport::candidate(userCaches, ".cache/a", 1);
  EXPECT_EQ(line(candidate).note, std::nullopt);
  EXPECT_EQ(line(candidate, copy, false).note, "Partly unread");
  candidate.lastModified = {};
  EXPECT_EQ(line(candidate).note, "Last change unknown");
  candidate.hasUnreadContent = true;
  EXPECT_EQ(line(candidate).note, "Partly unread");
  candidate.lastModified = TestReport::scannedAt;
  EXPECT_EQ(line(candidate).note, "Changed today");
  candidate.appCacheContext = AppCacheContext{.runningState = AppCacheRunningState::running};
  EXPECT_EQ(line(candidate).note, "Running");
}

TEST(MacCheckBundleCandidateLine, CallsBackupsAfterTheirDevices) {
  TestReport test;
  const std::string backups = "Library/Application Support/MobileSync/Backup/";
  const std::string known = test.add(deviceBackups, backups + "1", 3).id;
  test.add(deviceBackups, backups + "2", 2);
  test.add(deviceSoftwareUpdates, "Library/iTunes/iPhone Software Updates/a.ipsw", 1);
  const auto lines = [&](MacDeviceFileKind kind) {
    std::vector<std::string> texts;
    for (const auto& each :
         deviceFileLines(kind, test.report, {{known, {.productName = "iPhone", .lastBackupDate = Date{0}}}},
                         {known}, copy))
      texts.push_back(each.title + "|" + each.trailingTitle.value_or("") + "|" + (each.isOn ? "on" : "off"));
    return texts;
  };
  EXPECT_THAT(lines(MacDeviceFileKind::backups),
              ElementsAre("iPhone|Jan 1, 2001|on", HasSubstr("Device backups|May ")));
  EXPECT_THAT(lines(MacDeviceFileKind::softwareUpdates), ElementsAre("a.ipsw||off"));
}

TEST(MacCheckBundleDetailView, LetsEachCandidateBeChosenShownAndHidden) {
  Page page;
  ViewDriver& driver = page.driver;
  EXPECT_TRUE(driver.find("All").isMixed);
  EXPECT_EQ(driver.find("small, 1 MB").isOn, true);
  driver.press("large, 9 MB");
  driver.act("small, 1 MB", "Show in Files");
  driver.act("small, 1 MB", "Snooze for 1 day");
  driver.press("All");
  driver.press("Back to Clean");
  driver.press("Move 1 MB to Trash");
  driver.key("Delete");
  EXPECT_THAT(page.asked,
              ElementsAre("toggle large", "show small", "hide small", "all", "back", "move", "move"));
}

TEST(MacCheckBundleDetailView, ShowsTheButtonsOfARowInHand) {
  Page page;
  ViewDriver& driver = page.driver;
  EXPECT_FALSE(driver.has("Show in Files, large"));
  driver.hover("large, 9 MB");
  driver.press("Show in Files, large");
  driver.press("Hide, large");
  driver.choose("Snooze for 1 day");
  EXPECT_THAT(page.asked, ElementsAre("show large", "hide large"));
  EXPECT_FALSE(driver.has("Show in Files, small"));
}

TEST(MacCheckBundleDetailView, KeepsTheButtonsWhileTheFocusIsOnTheRow) {
  Page page;
  ViewDriver& driver = page.driver;
  while (driver.focused() != "large, 9 MB") driver.key("Tab");
  driver.key("Tab");
  EXPECT_EQ(driver.focused(), "Show in Files, large");
  driver.key("Space");
  EXPECT_THAT(page.asked, ElementsAre("show large"));
}

TEST(MacCheckBundleDetailView, LetsPeopleLookAndChooseWhileSomethingGoesOn) {
  Page page;
  page.facts.obstacle = "Checking…";
  page.show();
  EXPECT_ANY_THROW(page.driver.press("Move 1 MB to Trash"));
  page.driver.key("Delete");
  page.driver.hover("small, 1 MB");
  page.driver.press("Show in Files, small");
  page.driver.press("small, 1 MB");
  EXPECT_THAT(page.asked, ElementsAre("show small", "toggle small"));
}

TEST(MacCheckBundleDetailView, SaysWhyThereIsNothing) {
  const auto empty = [](MacAppCacheLookState state) {
    const auto findings = std::make_shared<MacCheckFindings>(TestReport().findings(state));
    return emptyStateText(
        MacCheckBundleDetailFacts::of(findings, MacCheckBundle::appCaches, {}, copy).emptyState, copy);
  };
  EXPECT_EQ(empty(MacAppCacheLookState::notLooked), "Not looked at yet");
  EXPECT_EQ(empty(MacAppCacheLookState::looking), "Looking…");
  EXPECT_EQ(empty(MacAppCacheLookState::couldNotLook), "Couldn't read");
  EXPECT_EQ(empty(MacAppCacheLookState::looked), "No cleanup candidates");

  Page page;
  page.facts.lines = {};
  page.facts.emptyState = MacCheckBundleEmptyState::nothingInReadScope;
  page.show();
  EXPECT_TRUE(page.driver.has("Nothing ready to clear in what could be read"));
  EXPECT_ANY_THROW(page.driver.press("All"));
}
