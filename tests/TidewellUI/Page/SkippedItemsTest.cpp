#include <gmock/gmock.h>

#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Page/FolderAccessPanels.h"
#include "TidewellUI/Page/ProgressViews.h"
#include "TidewellUI/Page/ScanEmptyStates.h"
#include "TidewellUI/Page/SkippedItems.h"
#include "desktop/TestDesktop.h"
#include "foundation/HostFolders.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

const TidewellCopy copy{AppLanguage::english};
const std::string recent(StorageScannerSkipReason::recentlyModified);

SkippedItem skipped(std::string_view place, std::string reason = recent) {
  return SkippedItem::make(HostFolders().home() / place, {.text = std::move(reason)});
}

View shown(const View& view) {
  return view | fill(Alignment::topLeading) | tidewellLook({.language = AppLanguage::english});
}

}  // namespace

TEST(MacSkippedItemDisplayRow, FoldsWhatLiesInOneFolderOfDeviceFiles) {
  using Row = MacSkippedItemDisplayRow;
  const std::string backups = "Library/Application Support/MobileSync/Backup";
  const std::vector<SkippedItem> items = {skipped(backups + "/one/a"), skipped("a"),
                                          skipped(backups + "/two", "Permission denied"), skipped("a"),
                                          skipped("Library/application support/mobilesync/backup/one/b")};
  const std::string changed = copy.skipReasonText(recent);
  const std::vector<Row> all = {
      {"~/" + backups, changed + " (2 device items)", 2},
      {"~/a", changed},
      {"~/" + backups, copy.skipReasonText("Permission denied") + " (1 device item)"},
      {"~/a", changed}};
  EXPECT_EQ(Row::rows(items, 6, copy), all);
  // What comes after the last line still counts for those that are shown.
  EXPECT_EQ(Row::rows(items, 1, copy), std::vector(all.begin(), all.begin() + 1));
}

TEST(SkippedItemsDetailList, CountsItemsThatItDoesNotShow) {
  std::vector<SkippedItem> items;
  for (const char* name : {"1", "2", "3", "4", "5", "6"}) items.push_back(skipped(name));
  ViewDriver driver(shown(SkippedItemsDetailList{items, copy}), {400, 600});
  EXPECT_THAT(driver.readOut(), Not(HasSubstr("more")));
  for (const char* name : {"7", "8"}) items.push_back(skipped(name));
  driver.show(shown(SkippedItemsDetailList{items, copy}));
  EXPECT_TRUE(driver.has("2 more skipped items"));
  EXPECT_THAT(driver.readOut(), Not(HasSubstr("~/7")));
}

TEST(SkippedItemsSafetySummaryView, ShowsNothingWithoutItems) {
  ViewDriver driver(shown(SkippedItemsSafetySummaryView{{}, copy}), {400, 200});
  EXPECT_EQ(driver.readOut(), "");
}

TEST(FolderAccessGuidancePanel, CopiesThePathsAsItShowsThem) {
  TestDesktop desktop;
  using Role = StoragePermissionWizardStepRole;
  const std::vector<StoragePermissionWizardStep> steps = {
      {.role = Role::reviewBlockedItems,
       .issueKind = StoragePermissionIssueKind::readOrEnumerateAccess,
       .count = 5,
       .samplePaths = {(HostFolders().home() / "closed").display(), "/var/closed"}},
      {.role = Role::grantSystemAccess}};
  ViewDriver driver(shown(FolderAccessGuidancePanel{.skippedCount = 5, .steps = steps, .copy = copy}),
                    {600, 900});
  EXPECT_THAT(driver.readOut(), HasSubstr("Step 2 of 2"));
  EXPECT_FALSE(driver.has("Open Privacy Settings"));  // This desktop has none.
  driver.press("Sample paths (2)");
  driver.press("Copy paths");
  EXPECT_EQ(desktop.copiedText, "~/closed\n/var/closed");
}

TEST(ScanEmptyStates, OfferWhatHelps) {
  std::string pressed;
  const auto note = [&](const char* what) { return [&pressed, what] { pressed += what; }; };
  ViewDriver driver(shown(SkippedItemsEmptyState{2, copy, note("review "), note("scan ")}), {700, 500});
  driver.press("Review Skipped Items");
  driver.press("Scan Again");
  driver.show(shown(NoCandidatesEmptyState{copy, note("scope "), note("add "), "Wait"}));
  driver.press("Adjust Scope");
  EXPECT_ANY_THROW(driver.press("Add Folder"));
  EXPECT_EQ(pressed, "review scan scope ");
}

TEST(ProgressViews, SayHowFarAScanIs) {
  const auto percent = [](double fraction) { return percentText({.fractionCompleted = fraction}); };
  EXPECT_THAT((std::vector{percent(0.004), percent(0.005), percent(1), percent(7), percent(std::nan(""))}),
              ElementsAre("0%", "1%", "100%", "100%", "0%"));

  int cancelled = 0;
  const StorageScanProgress progress = {
      .completedItems = 1'234'567, .foundCandidates = 14, .skippedItems = 3, .fractionCompleted = 0.42};
  ViewDriver driver(shown(ScanProgressView{progress, copy, [&] { ++cancelled; }}), {600, 600});
  EXPECT_TRUE(driver.has("Preparing scan"));
  EXPECT_TRUE(driver.has("Scanned, 1234567"));
  driver.press("Cancel Operation");
  EXPECT_EQ(cancelled, 1);
  driver.resize({600, 160});
  driver.press("Cancel Operation");
  EXPECT_EQ(cancelled, 2) << "it scrolls where there is too little room";

  driver.show(
      shown(vstack({}, MacCheckScanningDetails{progress, copy}, MacCheckScanningDetails{.copy = copy})));
  EXPECT_EQ(driver.find(copy.scanningDefaultLocationsText()).value, "42%");
  EXPECT_TRUE(driver.has("Scanned 1234567 · Candidates 14 · Skipped 3"));
  EXPECT_TRUE(driver.has("Looking for large and duplicate files"));
}

TEST(MacCheckScanningDetails, KeepTheirHeight) {
  const auto endOf = [](const MacCheckScanningDetails& details) {
    ViewDriver driver(shown(vstack({}, details, text("below"))), {400, 400});
    return driver.find("below").bounds.y;
  };
  const Path place("/home/ann/.cache");
  const double before = endOf({StorageScanProgress::idle(), copy});
  EXPECT_EQ(endOf({StorageScanProgress::idle(), copy, place}), before);
  EXPECT_EQ(endOf({.copy = copy}), before);
  EXPECT_EQ(endOf({.copy = copy, .place = place}), before);
}

TEST(ScanProgressView, MovesNothingWhenTheSecondHalfBegins) {
  for (const AppLanguage language : allCases<AppLanguage>()) {
    for (const DynamicTypeSize size : {DynamicTypeSize::large, DynamicTypeSize::accessibility5}) {
      const auto page = [&](std::optional<StorageScanProgress> progress) {
        return ScanProgressView{std::move(progress), {language}, [] {}}
               | tidewellLook({.language = language});
      };
      const std::string stop = TidewellCopy{language}.cancelOperationTitle();
      ViewDriver driver(page(StorageScanProgress{.completedItems = 1'234'567}), {700, 700});
      driver.set(Environment::dynamicTypeSize, size);
      const Rect before = driver.find(stop).bounds;
      driver.show(page({}));
      EXPECT_EQ(driver.find(stop).bounds, before) << rawValue(language);
    }
  }
}
