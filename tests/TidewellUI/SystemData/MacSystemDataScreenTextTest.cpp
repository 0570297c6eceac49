#include <gmock/gmock.h>

#include "TidewellUI/SystemData/MacSystemDataScreenText.h"
#include "testsupport/TestHome.h"

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;
using testing::Optional;
using enum SystemDataPieceKind;
using enum SystemDataMeasurement::Kind;
using Action = SystemDataAction;
using Phase = MacSystemDataModel::Phase;
using Reducer = MacSystemDataReducer;
using Row = MacSystemDataRow;

namespace {

constexpr std::int64_t gigabyte = 1 << 30;
constexpr TidewellCopy copy = {AppLanguage::english};

Row rowOf(const SystemDataPiece& piece, bool checkLooksAtDeveloperTools = true) {
  return Row::of(piece, {checkLooksAtDeveloperTools}, copy);
}

}  // namespace

TEST(MacSystemDataRow, SaysHowLargeAPieceIs) {
  const struct {
    SystemDataPiece piece;
    std::optional<std::string> size;
    bool isNumeric;
  } cases[] = {
      {{.kind = userCaches, .measurement = {exact, 2 * gigabyte}}, "2 GB", true},
      {{.kind = userCaches, .measurement = {atLeast, gigabyte}}, "At least 1 GB", true},
      {{.kind = userCaches, .measurement = {atLeast, 0}}, "Couldn't measure", false},
      {{.kind = userCaches, .measurement = {unknown}}, "Couldn't measure", false},
      {{.kind = userCaches, .measurement = {absent}}, "None", false},
      {{.kind = appContainers, .measurement = {unknown}, .deferredOtherAppDataRootCount = 1},
       "Not measured yet",
       false},
      {{.kind = appContainers, .measurement = {atLeast, gigabyte}, .deferredOtherAppDataRootCount = 1},
       "At least 1 GB",
       true},
      {{.kind = operatingSystem, .measurement = {unknown}}, std::nullopt, false},
  };
  for (const auto& each : cases) {
    const Row row = rowOf(each.piece);
    EXPECT_EQ(row.sizeText, each.size);
    EXPECT_EQ(row.isSizeNumeric, each.isNumeric) << row.sizeText.value_or("none");
  }
}

TEST(MacSystemDataRow, SaysWhoCanReduceAPiece) {
  const struct {
    SystemDataPieceKind kind;
    Action action;
    Reducer withDeveloperTools, without;
    bool offersCheck, offersCheckWithout;
  } cases[] = {
      {userCaches, Action::appCanClear, Reducer::thisApp, Reducer::thisApp, true, true},
      {developerCaches, Action::guidance, Reducer::thisApp, Reducer::user, true, true},
      {appContainers, Action::guidance, Reducer::user, Reducer::user, true, true},
      {applicationSupport, Action::guidance, Reducer::user, Reducer::user, false, false},
      {deviceBackups, Action::guidance, Reducer::thisApp, Reducer::user, true, false},
      {deviceSoftwareUpdates, Action::guidance, Reducer::user, Reducer::user, true, false},
      {systemCachesAndLogs, Action::systemManaged, Reducer::macOS, Reducer::macOS, false, false},
      {operatingSystem, Action::cannotReduce, Reducer::macOS, Reducer::macOS, false, false},
  };
  for (const auto& each : cases) {
    const SystemDataPiece piece = {.kind = each.kind, .measurement = {exact, 1}, .action = each.action};
    EXPECT_EQ(rowOf(piece).reducer, each.withDeveloperTools) << rawValue(each.kind);
    EXPECT_EQ(rowOf(piece, false).reducer, each.without) << rawValue(each.kind);
    EXPECT_EQ(rowOf(piece).showsCheckButton, each.offersCheck) << rawValue(each.kind);
    EXPECT_EQ(rowOf(piece, false).showsCheckButton, each.offersCheckWithout) << rawValue(each.kind);
  }
  EXPECT_FALSE(rowOf({.kind = userCaches, .measurement = {absent}}).showsCheckButton);
}

TEST(MacSystemDataRow, NamesTheCommandsOfToolsThatKeepSomething) {
  const TestHome home;
  const auto commandsOf = [](std::vector<SystemDataChild> folders) {
    return rowOf(
        {.kind = developerCaches, .measurement = {exact, 9}, .rootMeasurements = std::move(folders)});
  };
  const Row row = commandsOf({{"~/Library/Caches/Homebrew", {exact, 0}},
                              {"~/.cache/pip", {exact, 3}},
                              {"~/Library/Caches/pip", {atLeast, 2}},
                              {"~/.cargo/registry/cache", {exact, 5}}});
  EXPECT_THAT(row.commands, ElementsAre(Row::Command{"pip", "python3 -m pip cache purge"}));
  EXPECT_THAT(row.cautions, AllOf(Contains("For some of these folders no command is known."),
                                  Contains("This app doesn’t run these commands.")));
  EXPECT_THAT(row.largestFolders, ElementsAre(Row::Folder{"~/.cargo/registry/cache", "5 bytes"},
                                              Row::Folder{"~/.cache/pip", "3 bytes"},
                                              Row::Folder{"~/Library/Caches/pip", "At least 2 bytes"}));
  EXPECT_THAT(commandsOf({{"~/.npm/_cacache", {exact, 3}}}).largestFolders, IsEmpty())
      << "a single folder is the piece itself";
}

TEST(MacSystemDataScreenText, AddsUpWhatEachCanReduce) {
  MacSystemDataFacts facts = {
      .phase = Phase::finished,
      .pieces = {{.kind = userCaches, .measurement = {exact, 10 * gigabyte}},
                 {.kind = applicationSupport,
                  .measurement = {exact, 30 * gigabyte},
                  .action = Action::guidance},
                 {.kind = deviceBackups, .measurement = {absent}, .action = Action::guidance},
                 {.kind = operatingSystem, .measurement = {unknown}, .action = Action::cannotReduce}},
      .disks = {.totalBytes = 200 * gigabyte, .freeBytes = 100 * gigabyte}};
  using Legend = MacSystemDataSummary::LegendItem;
  using Slices = std::vector<MacSystemDataReducerSlice>;
  const auto text = [&] { return MacSystemDataScreenText::of(facts, copy); };

  EXPECT_EQ(text().summary.centre.accessibilityLabel, "Measured, 40 GB, of 100 GB in use on this computer");
  EXPECT_EQ(text().summary.ring, MacCleanRingContent(Slices{{Reducer::thisApp, 0.1}, {Reducer::user, 0.3}}));
  EXPECT_THAT(text().summary.legend,
              ElementsAre(Legend{Reducer::thisApp, "This app can clear it", "Up to 10 GB"},
                          Legend{Reducer::user, "You can reduce it yourself", "30 GB"},
                          Legend{Reducer::macOS, "Managed by the system"}));
  EXPECT_EQ(text().groups[1].rows.size(), 1u) << "no phone has ever been backed up here";

  facts.disks.freeBytes = 180 * gigabyte;
  EXPECT_EQ(text().summary.ring, MacCleanRingContent(Slices{{Reducer::thisApp, 0.25}, {Reducer::user, 0.75}}))
      << "more was measured than the disks say";

  facts.phase = Phase::cancelledPartial;
  EXPECT_EQ(text().summary.centre.value, "At least 40 GB");
  EXPECT_EQ(text().summary.legend[0].totalText, std::nullopt);
  EXPECT_THAT(text().status,
              Optional(std::string("Measuring stopped. Only what was measured until then is shown.")));

  facts.pieces = {{.kind = userCaches, .measurement = {absent}}};
  EXPECT_EQ(text().summary.centre.value, "Couldn't measure");
  facts.phase = Phase::finished;
  EXPECT_EQ(text().summary.centre.value, "0 bytes");
}

TEST(MacSystemDataScreenText, SpeaksOfFullDiskAccessOnlyWhereItHelps) {
  MacSystemDataFacts facts = {.phase = Phase::finished,
                              .pieces = {{.kind = userCaches, .unreadableRootCount = 1},
                                         {.kind = userLogs, .unreadableRootCount = 2}}};
  EXPECT_EQ(MacSystemDataScreenText::of(facts, copy).unreadableLine, "Places that couldn’t be read: 3");
  facts.rows.showsFullDiskAccessGuidance = true;
  const auto text = MacSystemDataScreenText::of(facts, copy);
  EXPECT_EQ(text.unreadableLine,
            "Places that couldn’t be read: 3 · Turning on Full Disk Access can measure more");
  EXPECT_EQ(text.groups[0].rows[0].cautions.size(), 1u);
}
