#include <gmock/gmock.h>

#include "TidewellUI/Check/MacCheckAfterMoveView.h"
#include "TidewellUI/Check/MacCheckResultView.h"
#include "TidewellUI/Check/MacCheckStartView.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "samples/Session/SampleCheck.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

using testing::ContainsRegex;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using enum MacCheckAfterMoveFacts::PurgeAvailability;

namespace {

constexpr TidewellCopy copy = {AppLanguage::english};
constexpr std::int64_t gigabyte = 1 << 30;

/// Shows pages one after the other, as the dashboard does, and remembers what was asked of it.
struct Dashboard {
  std::vector<std::string> asked = {};
  ViewDriver driver{View(), {760, 1200}};

  std::function<void()> on(const char* name) {
    return [this, name] { asked.push_back(name); };
  }

  void show(MacCheckStartFacts facts) {
    show(MacCheckStartView{std::move(facts), {on("start"), on("agents")}, copy}.column());
  }

  void show(MacCheckResultFacts facts) {
    MacCheckResultActions actions = {
        .onToggleBundle =
            [this](MacCheckBundle bundle) { asked.push_back("toggle " + std::string(rawValue(bundle))); },
        .onLookAtAppCaches = on("look"),
        .onOpenDetail =
            [this](const MacCheckDetailRoute& route) { asked.push_back("open " + copy.checkTitle(route)); },
        .onMove = on("move"),
        .onCheckAgain = on("check again")};
    show(MacCheckResultView{std::move(facts), std::move(actions), copy}.column());
  }

  void show(MacCheckAfterMoveFacts facts) {
    show(MacCheckAfterMoveView{
        std::move(facts),
        {on("undo"), on("purge"), on("stop"), on("done"), on("check again"), on("file manager")},
        copy}
             .column());
  }

  void show(MacCleanColumn column) {
    column.onOpenTrash = on("trash");
    column.onOpenSystemData = on("system data");
    driver.show(column
                | tidewellLook({TidewellAppearanceMode::light, TidewellTextScale::standard, copy.language}));
  }
};

MacCheckBundleProjection found(std::vector<MacCheckBundleRow> rows) {
  MacCheckBundleProjection projection = {.bundleRows = std::move(rows)};
  for (const MacCheckBundleRow& row : projection.bundleRows) {
    projection.foundBytes += row.bytes.value_or(0);
    projection.checkedBytes += row.checkedBytes;
  }
  return projection;
}

MacCheckAfterMoveFacts moved() {
  const CleanedItem item = {.candidate = {.id = "a", .sizeBytes = 2 * gigabyte},
                            .destinationURL = Path("/home/anna/.local/share/Trash/files/a"),
                            .restoreSourceIdentity = FileResourceIdentity()};
  return {.batch = MacTrashBatch::of({item}),
          .disk = DiskCapacitySnapshot{.totalBytes = 10 * gigabyte, .freeBytes = 4 * gigabyte},
          .purgeAvailability = available};
}

}  // namespace

TEST(MacCheckStartView, SaysWhatIsKnownAndNothingElse) {
  Dashboard dashboard;
  dashboard.show(MacCheckStartFacts{.trendLine = "1 GB more"});
  EXPECT_TRUE(dashboard.driver.has("Free space, Couldn't read"));
  EXPECT_FALSE(dashboard.driver.has("1 GB more"));

  dashboard.show(
      MacCheckStartFacts{.disk = DiskCapacitySnapshot{.totalBytes = 10 * gigabyte, .freeBytes = 4 * gigabyte},
                         .lastCheckDate = SampleCheck::scannedAt,
                         .trendLine = "1 GB more",
                         .notice = "News",
                         .agentLine = "Left by agents"});
  EXPECT_TRUE(dashboard.driver.has("Free space 4 GB, 6 GB of 10 GB used"));
  EXPECT_TRUE(dashboard.driver.has("1 GB more"));
  EXPECT_TRUE(dashboard.driver.has("Looks only. Nothing is deleted."));
  dashboard.driver.press("Left by agents");
  dashboard.driver.key("Return");
  EXPECT_THAT(dashboard.asked, ElementsAre("agents", "start"));
}

TEST(MacCheckResultView, OffersEachGroupAsFarAsItCanBeChosen) {
  using enum MacCheckBundle;
  Dashboard dashboard;
  dashboard.show(MacCheckResultFacts{
      .projection = found({{.id = cachesAndLogs,
                            .bytes = 3 * gigabyte,
                            .checkedBytes = gigabyte,
                            .selection = MacCheckRowSelection::some},
                           {.id = developerCaches, .bytes = 0, .bound = MacCheckBound::lowerBound},
                           {.id = otherDeveloperFiles, .bytes = 0},
                           {.id = appCaches, .lookState = MacAppCacheLookState::notLooked}})});
  EXPECT_TRUE(dashboard.driver.has("Selected 1 GB, of 3 GB"));
  EXPECT_TRUE(dashboard.driver.find("Caches and logs").isMixed);
  for (const char* name : {"Developer caches and builds", "App caches"})
    EXPECT_FALSE(dashboard.driver.find(name).isOn) << "nothing there to choose";
  EXPECT_EQ(dashboard.driver.find("Other caches and developer files, 0 bytes").hint,
            "May include items that can't be downloaded again.");
  for (const char* name :
       {"Caches and logs", "Caches and logs, 3 GB", "Look, App caches", "Move 1 GB to Trash", "Check again"})
    dashboard.driver.press(name);
  EXPECT_THAT(dashboard.asked,
              ElementsAre("toggle cachesAndLogs", "open Caches and logs", "look", "move", "check again"));
}

TEST(MacCheckResultView, LetsPeopleLookAndChooseWhileSomethingGoesOn) {
  Dashboard dashboard;
  dashboard.show(MacCheckResultFacts{
      .projection =
          found({{.bytes = gigabyte, .checkedBytes = gigabyte, .selection = MacCheckRowSelection::all}}),
      .obstacle = "Deleting from the Trash…",
      .checkObstacle = "Deleting from the Trash…"});
  for (const char* name : {"Move 1 GB to Trash", "Check again"})
    EXPECT_ANY_THROW(dashboard.driver.press(name)) << name;
  EXPECT_EQ(dashboard.driver.tooltip("Move 1 GB to Trash"), "Deleting from the Trash…");
  dashboard.driver.press("Caches and logs");
  dashboard.driver.press("Caches and logs, 1 GB");
  EXPECT_THAT(dashboard.asked, ElementsAre("toggle cachesAndLogs", "open Caches and logs"));
}

TEST(MacCheckResultView, LeadsToTheListsOfFiles) {
  Dashboard dashboard;
  MacCheckResultFacts facts;
  facts.projection.fileRows = {{MacInsightFileSection::security, gigabyte},
                               {MacInsightFileSection::duplicates, gigabyte, MacCheckBound::upperBound}};
  facts.projection.deviceRows = {{.id = MacDeviceFileKind::backups, .bound = MacCheckBound::lowerBound}};
  facts.projection.customFolderRow = MacCheckCustomFolderRow{gigabyte};
  dashboard.show(facts);
  EXPECT_TRUE(dashboard.driver.has("Nothing is ready to clear right now"));
  EXPECT_THAT(dashboard.driver.readOut(), Not(HasSubstr("to Trash\"")));
  dashboard.driver.press("Installers, 1 GB");
  dashboard.driver.press("Duplicates, Up to 1 GB");
  dashboard.driver.press("Device backups, Partly unread");
  EXPECT_THAT(dashboard.asked, ElementsAre("open Installer Review", "open Duplicates"));
}

TEST(MacCheckResultView, HasNoListWithoutFinds) {
  Dashboard dashboard;
  dashboard.show(MacCheckResultFacts{.projection = {.isFoundBytesLowerBound = true}});
  EXPECT_TRUE(dashboard.driver.has("Nothing ready to clear in what could be read"));
  EXPECT_FALSE(dashboard.driver.has("Ready to choose"));
  dashboard.driver.press("Check again");
  EXPECT_THAT(dashboard.asked, ElementsAre("check again"));
}

TEST(MacCheckResultView, SaysWhatWasLeftOutWithAndWithoutAList) {
  Dashboard dashboard;
  MacCheckResultFacts facts = {.leftOut = {"~/net: Folder does not answer"}};
  dashboard.show(facts);
  EXPECT_TRUE(dashboard.driver.has(facts.leftOut[0]));
  facts.projection.fileRows = {{MacInsightFileSection::largeFiles, gigabyte}};
  dashboard.show(facts);
  const std::string readOut = dashboard.driver.readOut();
  EXPECT_LT(readOut.find("Large Files"), readOut.find(facts.leftOut[0])) << readOut;
  EXPECT_EQ(readOut.find(facts.leftOut[0]), readOut.rfind(facts.leftOut[0])) << readOut;

  facts.leftOut = {"a", "b", "c", "d", "e", "f"};
  dashboard.show(facts);
  EXPECT_FALSE(dashboard.driver.has("f"));
  dashboard.driver.press("And 2 more");
  EXPECT_TRUE(dashboard.driver.has("f"));
}

TEST(MacCheckResultView, TakesTheFocusToWhatAnUndoBroughtBack) {
  Dashboard dashboard;
  dashboard.show(moved());
  dashboard.show(MacCheckResultFacts{
      .projection = found({{.id = MacCheckBundle::cachesAndLogs, .bytes = gigabyte},
                           {.id = MacCheckBundle::developerCaches, .bytes = 2 * gigabyte}}),
      .returnedBundles = {MacCheckBundle::developerCaches}});
  EXPECT_EQ(dashboard.driver.focused(), "Developer caches and builds, 2 GB");
}

TEST(MacCheckAfterMoveView, OffersWhatCanBeDoneWithTheBatch) {
  struct Case {
    MacCheckAfterMoveFacts::PurgeAvailability availability;
    bool isPurging;
    std::vector<std::string> enabled, absent;
  };
  const std::string purge = "Delete from Trash", toStart = "Back to start", files = "Open Trash in Files";
  for (const Case& each : {Case{checking, false, {"Undo", files, toStart}, {"OK", "Stop"}},
                           Case{available, false, {purge, "Undo", files, toStart}, {"OK", "Stop"}},
                           Case{available, true, {"Stop", files, toStart}, {"OK", "Undo"}},
                           Case{nothingToPurge, false, {"OK", "Undo", files}, {purge, toStart}},
                           Case{unreadable, false, {"OK", "Undo", files}, {purge, toStart}}}) {
    Dashboard dashboard;
    MacCheckAfterMoveFacts facts = moved();
    facts.purgeAvailability = each.availability;
    if (each.isPurging) facts.purgeProgress = "Deleting… 1 of 2";
    dashboard.show(facts);
    EXPECT_TRUE(dashboard.driver.has("2 GB, Moved to Trash"));
    for (const std::string& name : each.enabled) EXPECT_NO_THROW(dashboard.driver.press(name)) << name;
    for (const std::string& name : each.absent) EXPECT_FALSE(dashboard.driver.has(name)) << name;
    EXPECT_EQ(dashboard.asked.size(), each.enabled.size());
    if (each.availability == checking || each.isPurging) EXPECT_ANY_THROW(dashboard.driver.press(purge));
  }
}

TEST(MacCheckAfterMoveView, TellsWhatBecameOfTheBatch) {
  Dashboard dashboard;
  MacCheckAfterMoveFacts facts = moved();
  facts.batch = MacTrashBatch::of({});
  facts.followUp.usedBytesAtMove = 9 * gigabyte;
  dashboard.show(facts);
  EXPECT_TRUE(dashboard.driver.has("Trash emptied"));
  EXPECT_TRUE(dashboard.driver.has("6 GB of 10 GB used (was 9 GB)"));
  facts.followUp.usedBytesAtMove = 6 * gigabyte + 20'000;
  dashboard.show(facts);
  EXPECT_TRUE(dashboard.driver.has("6 GB of 10 GB used"));
  dashboard.driver.press("Check again");
  facts.trash.itemCount = 1;
  dashboard.show(facts);
  EXPECT_TRUE(dashboard.driver.has("None of it is in the Trash anymore"));
  facts.trash.itemCount = 0;

  const TrashItem item = {.sizeBytes = 2 * gigabyte};
  MacTrashPurgeOutcome outcome = MacTrashPurgeOutcome::of({.requested = {item}, .purged = {item}});
  outcome.freeBytesBefore = 2 * gigabyte - 20'000;  // Its folders took some, too.
  outcome.diskAfter.freeBytes = 4 * gigabyte;
  facts.followUp.purgeOutcome = outcome;
  dashboard.show(facts);
  EXPECT_THAT(dashboard.driver.readOut(), HasSubstr("Free space grew by 2 GB"));
  EXPECT_TRUE(dashboard.driver.has("Deleted 1 item, 2 GB"));
  EXPECT_THAT(dashboard.driver.readOut(), HasSubstr("Space actually freed can be less"));
  EXPECT_TRUE(dashboard.driver.has("Cleaned up. Time for a nap."));

  // The rest of the Trash still takes its space, until somebody empties it, too.
  facts.trash = {.kind = MacTrashSizeState::measured, .itemCount = 1, .bytes = 3 * gigabyte};
  dashboard.show(facts);
  EXPECT_FALSE(dashboard.driver.has("Cleaned up. Time for a nap."));
  EXPECT_TRUE(dashboard.driver.has("Deleted. There's more in the Trash."));
  facts.disk->freeBytes += 3 * gigabyte;
  facts.trash = {.kind = MacTrashSizeState::measured};
  dashboard.show(facts);
  EXPECT_THAT(dashboard.driver.readOut(), HasSubstr("Free space grew by 5 GB"));
  EXPECT_THAT(dashboard.driver.readOut(), Not(ContainsRegex("Deleted 1 item|can be less")));

  // Without more space, the first line says what was deleted, and no other repeats it.
  outcome.diskAfter.freeBytes = *outcome.freeBytesBefore;
  outcome.auditWriteFailed = true;
  facts.followUp.purgeOutcome = outcome;
  dashboard.show(facts);
  EXPECT_FALSE(dashboard.driver.has("Deleted 1 item, 2 GB"));
  EXPECT_THAT(dashboard.driver.readOut(), HasSubstr("Deleted 1 item, 2 GB\n"));
  EXPECT_TRUE(dashboard.driver.has("Couldn't save a record of this deletion."));
  EXPECT_FALSE(dashboard.driver.has("Cleaned up. Time for a nap."));
}

TEST(MacCheckAfterMoveView, IsAnnouncedInOneSentence) {
  const MacCheckAfterMoveFacts facts = moved();
  EXPECT_EQ(
      movedToTrashAnnouncement(*facts.batch, facts.disk, copy),
      "2 GB, Moved to Trash, Free space is still 4 GB. Space comes back only after you empty the Trash.");
  EXPECT_EQ(movedToTrashAnnouncement(*facts.batch, {}, copy),
            "2 GB, Moved to Trash, Space frees up when you empty the Trash.");
}
