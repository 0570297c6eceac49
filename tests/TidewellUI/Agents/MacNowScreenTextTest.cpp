#include <gmock/gmock.h>

#include "TidewellUI/Agents/MacNowSceneText.h"
#include "TidewellUI/Agents/MacNowScreenText.h"
#include "foundation/Calendar.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;
using testing::StartsWith;

namespace {

using enum AgentKind;
using Status = AgentConnectionStatus;
using Settings = MacAgentNoticeSettingsModel;
using NoticeLine = Settings::NoticeLine;
using Shelf = MacNowScreenText::Shelf;

constexpr TidewellCopy english = {AppLanguage::english}, korean = {AppLanguage::korean},
                       japanese = {AppLanguage::japanese};
constexpr std::int64_t megabyte = 1 << 20;
constexpr double minute = 60, hour = 3600, day = 86'400;
const Date noon = calendar::firstTime(calendar::day({800'000'000}), 12, 0).value();

Settings::AgentRow row(AgentKind agent, Status status = Status::connected,
                       std::optional<Date> lastCalled = {}) {
  return {agent, status, lastCalled, true, true};
}

MacNowScreenText textOf(const MacNowScreenText::Facts& facts, const TidewellCopy& copy = english) {
  MacNowScreenText::Facts atNoon = facts;
  atNoon.now = noon;
  return MacNowScreenText::of(atNoon, copy);
}
Shelf cardOf(const MacNowModel::AgentShelf& shelf, const TidewellCopy& copy = english) {
  return textOf({.shelves = {shelf}}, copy).shelves.at(0);
}

NoticeRecord noticeAt(Date date, NoticeRecord::Kind kind = NoticeRecord::Kind::notified) {
  return {.date = date, .kind = kind};
}

}  // namespace

TEST(MacNowScreenText, SaysHowAnAgentIsConnected) {
  const auto detail = [](const Settings::AgentRow& row, const TidewellCopy& copy = english) {
    return cardOf({.row = row}, copy).statusDetail.value_or(MacNowScreenText::Line()).text;
  };
  const auto called = [](double ago) { return row(codex, Status::connected, noon - ago); };
  EXPECT_EQ(detail(called(40 * minute)), "Worked 40 minutes ago");
  EXPECT_EQ(detail(called(40 * minute), korean), "40분 전에 일함");
  EXPECT_EQ(detail(called(13 * hour), korean), "어제 일함");
  EXPECT_EQ(detail(row(codex)), "Not called in the last day");
  Settings::AgentRow silent = row(codex);
  silent.isNoticeEnabled = silent.isSpaceNoticeEnabled = false;
  EXPECT_THAT(detail(silent), StartsWith("While notices are off"));

  EXPECT_THAT(cardOf({.row = row(codex)}).statusHints.at(0).text, HasSubstr("/hooks"));
  EXPECT_THAT(cardOf({.row = row(grok)}).statusHints.at(0).text, HasSubstr("conversation"));
  const Shelf broken = cardOf({.row = row(grok, Status::broken)});
  EXPECT_EQ(broken.statusPill->text, "Connection broken");
  EXPECT_EQ(broken.connectionControl->accessibilityLabel, "Grok, Reconnect");
  EXPECT_THAT(broken.notes, SizeIs(2)) << "what is worth knowing before connecting";
  EXPECT_THAT(cardOf({.row = row(grok)}).notes, IsEmpty());
}

TEST(MacNowScreenText, SaysWhatCanBeCleared) {
  MacNowModel::AgentShelf shelf = {.row = row(codex)};
  EXPECT_EQ(cardOf(shelf).headline, "Measuring…");
  shelf.piles = MacNowPileList();
  EXPECT_EQ(cardOf(shelf).headline, std::nullopt);
  EXPECT_THAT(cardOf(shelf).notes, IsEmpty());
  shelf.hasSearchedFolders = true;
  EXPECT_THAT(cardOf(shelf).notes, ElementsAre(StartsWith("No build output found")));
  shelf.isSearchIncomplete = true;
  EXPECT_THAT(cardOf(shelf).notes, ElementsAre(StartsWith("Some folders couldn't be searched")));
  shelf.piles->handedOffTo = {grok, claudeCode};
  EXPECT_EQ(cardOf(shelf).notes.at(0),
            "Items found in shared folders are listed in the Claude Code and Grok row.");

  const auto total = [&](std::vector<PileSize> sizes) {
    std::vector<StoragePile> piles;
    for (const PileSize& size : sizes) piles.push_back({.size = size});
    shelf.piles = MacNowPileList::of(piles);
    const Shelf card = cardOf(shelf);
    EXPECT_EQ(card.isHeadlineNumber, card.headline != "Couldn't measure");
    return *card.headline;
  };
  EXPECT_EQ(total({PileSize::exact(2 * megabyte)}), "2 MB");
  EXPECT_THAT(total({PileSize::exact(0)}), StartsWith("0"));
  EXPECT_EQ(total({PileSize::exact(0), PileSize::unknown()}), "Couldn't measure");
  EXPECT_EQ(total({PileSize::unknown()}), "Couldn't measure");
}

TEST(MacNowScreenText, TellsOfEachPile) {
  const MacNowPileList piles =
      MacNowPileList::of({{.path = "/home/me/app/build", .size = PileSize::exact(5 * megabyte)},
                          {.kind = StoragePile::Kind::sessionTemp,
                           .path = "/x",
                           .size = PileSize::atLeast(3 * megabyte),
                           .lastModified = noon - 13 * hour},
                          {.path = "/a/b", .size = PileSize::atLeast(0), .otherFile = "notes"}},
                         {{"/home/me/app/build", {grok, codex}}});
  const Shelf card = cardOf({.row = row(claudeCode), .piles = piles});
  EXPECT_EQ(card.folderCount, "Folders: 3");
  ASSERT_THAT(card.piles, SizeIs(3));
  EXPECT_EQ(card.piles[0].name, "app/build");
  EXPECT_EQ(card.piles[0].detail, "Build output · Codex and Grok worked here too");
  EXPECT_EQ(card.piles[0].accessibilityLabel, "app/build, Show in Files, 5 MB");
  EXPECT_EQ(card.piles[1].name, "x");
  EXPECT_EQ(card.piles[1].detail, "Session temp folder · Last changed yesterday");
  EXPECT_EQ(card.piles[1].size, "At least 3 MB");
  EXPECT_EQ(card.piles[1].accessibilityValue, card.piles[1].detail + ", " + *card.piles[1].exactTime);
  EXPECT_EQ(card.piles[2].detail, "Build folder with other files (notes)");
  EXPECT_EQ(card.piles[2].size, "Couldn't measure");
  EXPECT_FALSE(card.piles[2].isSizeMeasured);

  const Shelf unseen =
      cardOf({.row = row(claudeCode),
              .piles = MacNowPileList::of({{.path = "/b", .size = PileSize::atLeast(9), .otherFile = ""}})});
  EXPECT_EQ(unseen.piles[0].detail, "Build folder");
  EXPECT_EQ(unseen.headline, std::nullopt) << "not \"0 bytes\"";
}

TEST(MacNowScreenText, TellsWhatAnAgentWasToldLast) {
  using enum NoticeRecord::Kind;
  const auto notice = [](std::vector<NoticeRecord> records) {
    return cardOf({.row = row(codex), .noticeRecords = std::move(records)}).notice->text;
  };
  EXPECT_EQ(notice({}), "Nothing to tell yet.");
  EXPECT_EQ(notice({noticeAt(noon - 3 * day)}), "Last notice 3 days ago");
  EXPECT_THAT(notice({noticeAt(noon - 3 * day), noticeAt(noon - 5 * minute)}),
              StartsWith("Notices today: 1 · last 11:55"))
      << "today has clock times";
  EXPECT_THAT(notice({noticeAt(noon - 5, readFailed)}), StartsWith("Couldn't read free space"));

  const auto line = [](AgentKind agent, Date date, std::optional<MemoryPressureLevel> level = {}) {
    return NoticeLine{.id = Uuid::random(),
                      .date = date,
                      .agent = agent,
                      .change = {NoticeLine::Change::Kind::grew, 2048 * megabyte},
                      .comparison = NoticeLine::Comparison::laterNotice,
                      .memoryLevel = level};
  };
  const MacNowScreenText::Facts facts = {
      .shelves = {{.row = row(codex), .noticeRecords = {noticeAt(noon - 5)}}},
      .recentNotices = {line(codex, noon - 5, MemoryPressureLevel::critical), line(codex, noon - 5),
                        line(grok, noon - 9), line(codex, noon - 20)}};
  const MacNowScreenText text = textOf(facts);
  const Shelf& card = text.shelves.at(0);
  EXPECT_EQ(card.lastNoticeDetail, "At the next check, total free space was 2 GB higher.");
  ASSERT_THAT(card.recentNoticeRows, SizeIs(2));
  EXPECT_EQ(card.recentNoticeRows[0].detail, "Critical memory pressure notice");
  EXPECT_EQ(card.recentNoticesToggle, "Show earlier notices: 2");
  EXPECT_THAT(text.unplacedNotices, ElementsAre(StartsWith("Told Grok on")));
}

TEST(MacNowScreenText, SaysTheRestOnce) {
  const MacNowScreenText empty = textOf({.disk = DiskCapacitySnapshot()});
  EXPECT_THAT(empty.intro, SizeIs(2));
  EXPECT_EQ(std::tuple(empty.noticeLimit, empty.freeSpace, empty.autoCleanLine, empty.lastCheckLine),
            std::tuple(std::nullopt, std::nullopt, std::nullopt, std::nullopt));

  MacNowScreenText::Facts facts = {.unassigned = MacNowPileList(),
                                   .measurement = {MacNowModel::Measurement::Kind::measuring, noon - day},
                                   .isUnassignedSearchIncomplete = true,
                                   .autoClean = MacNowAutoCleanState{true, noon}};
  EXPECT_EQ(textOf(facts).unassigned, std::nullopt);
  EXPECT_NE(textOf(facts).searchIncompleteNote, std::nullopt);
  EXPECT_EQ(textOf(facts).autoCleanLine->text, "Automatic cleanup on") << "that check is over";

  facts.unassigned = MacNowPileList::of({{.size = PileSize::exact(1)}});
  facts.autoClean->nextCheck = noon + hour;
  const MacNowScreenText text = textOf(facts);
  EXPECT_EQ(text.searchIncompleteNote, std::nullopt);
  EXPECT_THAT(text.unassigned->notes, SizeIs(2));
  EXPECT_EQ(text.unassigned->remeasuringLines.at(0).text, "Measuring… · Measured yesterday");
  EXPECT_THAT(text.autoCleanLine->text, StartsWith("Automatic cleanup on · next check 1:00"));
}

TEST(MacNowSceneText, SpeaksForTheAgent) {
  using enum NoticeRecord::Kind;
  using enum MacNowSprites::Mood;
  const auto scene = [](const Settings::AgentRow& row, const MacNowNoticeSummary& summary = {},
                        const TidewellCopy& copy = english) {
    return MacNowSceneText::of(row, summary, MacNowAnimal::cat, copy);
  };
  const MacNowNoticeSummary toldToday = {2, {{notified, noon, SpaceLevel::low}}};
  EXPECT_EQ(scene(row(grok)).tapLine, "When space runs low, Grok is told. Nothing to tell yet.");
  EXPECT_EQ(scene(row(grok), toldToday).tapLine,
            "When space runs low, Grok is told. The last notice was at the ‘Low’ level.");
  EXPECT_THAT(scene(row(grok), toldToday, japanese).tapLine, testing::Not(HasSubstr("。 ")));
  EXPECT_EQ(scene(row(grok), {1, {{notified, noon, SpaceLevel::roomy}}}).tapLine,
            "When space runs low, Grok is told.");
  EXPECT_EQ(scene(row(codex)).tapLine, "Codex can be told only after you approve the hook in Codex.");

  EXPECT_EQ(scene(row(grok)).mood, idle);
  EXPECT_EQ(scene(row(grok), toldToday).mood, MacNowSprites::Mood::told);
  EXPECT_EQ(scene(row(grok), {3, {{readFailed, noon}}}).mood, idle);
  EXPECT_EQ(scene(row(grok, Status::broken), toldToday).mood, disconnected);
}
