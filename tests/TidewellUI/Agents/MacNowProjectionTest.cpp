#include <filesystem>
#include <gmock/gmock.h>

#include "TidewellUI/Agents/MacNowNoticeSummary.h"
#include "TidewellUI/Agents/MacNowPileList.h"
#include "TidewellUI/Agents/MacNowProjection.h"
#include "foundation/Calendar.h"
#include "testsupport/TestHome.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using testing::UnorderedElementsAre;

namespace {

using enum AgentKind;
using Folder = MacNowWorkingFolder;
using Kind = NoticeRecord::Kind;

constexpr Date now = {800'000'000};
constexpr double day = 86'400;

SessionTrace session(AgentKind agent, std::optional<std::string> root, Date lastSeen) {
  return {.agent = agent, .sessionID = "session", .sessionRoot = std::move(root), .lastSeen = lastSeen};
}

NoticeRecord notice(AgentKind agent, const Path& folder, Date date) {
  return {.date = date, .agent = agent, .workingFolder = folder.bytes()};
}

StoragePile pile(const std::string& path, PileSize size = PileSize::exact(1)) {
  return {.path = path, .size = size};
}

}  // namespace

TEST(MacNowProjection, KnowsWhereAgentsWorked) {
  const TestHome home;
  const Path app = home.makeFolder("app"), old = home.makeFolder("old"), link = home / "link";
  std::filesystem::create_directory_symlink(app.bytes(), link.bytes());
  SessionTrace throughLink = session(grok, link.bytes(), now - 50);
  throughLink.sessionRootRealPath = app.bytes();

  const NoticeState remembered = {
      .traces = {session(codex, app.bytes(), now - 100), throughLink,
                 session(claudeCode, (home / "a day ago").bytes(), now - day),
                 session(claudeCode, (home / "longer ago").bytes(), now - day - 1),
                 session(claudeCode, link.bytes(), now), session(claudeCode, "relative", now),
                 session(claudeCode, std::nullopt, now)},
      .records = {notice(codex, app, now - 60), notice(codex, old, now - 40 * day),
                  notice(codex, home / "tomorrow", now + 1)}};
  const std::vector<KnownWorkingFolder> known = {{app.bytes(), now - 10}, {(home / "b").bytes(), now - 10}};
  EXPECT_THAT(MacNowProjection::workingFolders(remembered, known, now),
              ElementsAre(Folder{app, {{codex, now - 60}, {grok, now - 50}}, now - 10},
                          Folder{home / "b", {}, now - 10},
                          Folder{home / "a day ago", {{claudeCode, now - day}}, now - day},
                          Folder{old, {{codex, now - 40 * day}}, now - 40 * day}));
}

TEST(MacNowProjection, GivesEachPileToWhoWorkedClosestToIt) {
  const std::vector<Folder> folders = {{Path("/p"), {{codex, now}}},
                                       {Path("/p/app"), {{claudeCode, now - 9}}},
                                       {Path("/p/app/inner"), {{grok, now}}},
                                       {Path("/same"), {{claudeCode, now}, {codex, now}}},
                                       {Path("/later"), {{claudeCode, now - 1}, {codex, now}}},
                                       {Path("/grok"), {{grok, now}}},
                                       {Path("/nobody")}};
  const auto found = MacNowProjection::distribute(
      {pile("/p/app/build"), pile("/p/app/inner/build"), pile("/p/apps/build"), pile("/same/build"),
       pile("/later/build"), pile("/grok/build"), pile("/nobody/build"), pile("/elsewhere/build")},
      folders, {claudeCode, codex});
  EXPECT_THAT(found.byAgent,
              ElementsAre(Pair(claudeCode, ElementsAre(pile("/p/app/build"), pile("/p/app/inner/build"),
                                                       pile("/same/build"))),
                          Pair(codex, ElementsAre(pile("/p/apps/build"), pile("/later/build"))),
                          Pair(grok, ElementsAre(pile("/grok/build")))))
      << "Grok has no card, so what others share with it stands on theirs";
  EXPECT_THAT(found.unassigned, ElementsAre(pile("/nobody/build"), pile("/elsewhere/build")));
  EXPECT_THAT(found.sharedWith, UnorderedElementsAre(Pair("/p/app/build", ElementsAre(codex)),
                                                     Pair("/p/app/inner/build", ElementsAre(codex, grok)),
                                                     Pair("/same/build", ElementsAre(codex)),
                                                     Pair("/later/build", ElementsAre(claudeCode))));
  EXPECT_THAT(found.handedOffTo,
              UnorderedElementsAre(Pair(codex, ElementsAre(claudeCode)), Pair(grok, ElementsAre(claudeCode)),
                                   Pair(claudeCode, ElementsAre(codex))));

  const auto at = MacNowProjection::agentsAt({"/p/app", "/grok"}, folders);
  EXPECT_THAT(at.agents, ElementsAre(claudeCode, codex, grok));
  EXPECT_FALSE(at.hasPathWithoutAgent);
  EXPECT_TRUE(MacNowProjection::agentsAt({"/p", "/nobody"}, folders).hasPathWithoutAgent);
}

TEST(MacNowProjection, NamesTheLatestSessionsOnce) {
  const auto named = [](const char* id, AgentKind agent, Date lastSeen) {
    return SessionTrace{.agent = agent, .sessionID = id, .lastSeen = lastSeen};
  };
  EXPECT_THAT(MacNowProjection::recentSessionIDs(
                  {named("second", claudeCode, now - 9), named("first", claudeCode, now),
                   named("second", claudeCode, now - 20), named("another's", codex, now),
                   named("", claudeCode, now), named("yesterday's", claudeCode, now - day - 1)},
                  now),
              ElementsAre("first", "second"));
}

TEST(MacNowPileList, ShowsTheLargestAndCountsTheRest) {
  const std::vector<StoragePile> piles = {pile("/1"),
                                          pile("/?", PileSize::unknown()),
                                          pile("/2", PileSize::exact(2)),
                                          pile("/9", PileSize::atLeast(9)),
                                          pile("/3", PileSize::exact(3)),
                                          pile("/4", PileSize::exact(4)),
                                          pile("/5", PileSize::exact(5))};
  const auto list = MacNowPileList::of(piles, {{"/?", {codex}}, {"/other", {grok}}}, {grok});
  EXPECT_THAT(list.visible, ElementsAre(piles[3], piles[6], piles[5], piles[4], piles[2]));
  EXPECT_EQ(std::pair(list.placeCount, list.hiddenCount), std::pair(std::int64_t(7), std::int64_t(2)));
  EXPECT_EQ(list.minimumTotalBytes, 24);
  EXPECT_FALSE(list.hasOnlyExactSizes);
  EXPECT_TRUE(list.hasWorkspaceBuildOutput);
  EXPECT_THAT(list.sharedWith, ElementsAre(Pair("/?", ElementsAre(codex)))) << "hidden ones count as well";

  StoragePile mixed = pile("/m", PileSize::atLeast(99));
  mixed.otherFile = "notes";
  EXPECT_EQ(MacNowPileList::of({pile("/2", PileSize::exact(2)), mixed}).minimumTotalBytes, 2);
  EXPECT_TRUE(MacNowPileList::of({mixed}).hasOnlyExactSizes) << "nothing of it can be cleared";
  EXPECT_EQ(MacNowPileList::of({}), MacNowPileList());
  EXPECT_EQ(MacNowPileList::of({piles[1]}).minimumTotalBytes, std::nullopt);
  const auto most = PileSize::exact(std::numeric_limits<std::int64_t>::max());
  EXPECT_EQ(MacNowPileList::of({pile("/a", most), pile("/b", most)}).minimumTotalBytes, most.bytes);
}

TEST(MacNowNoticeSummary, CountsNoticesByTheDaysOfTheCalendar) {
  const Date midnight = calendar::firstTime(calendar::day(now), 0, 0).value(), noon = midnight + day / 2;
  const auto record = [](Date date, Kind kind) { return NoticeRecord{.date = date, .kind = kind}; };
  const auto summary = MacNowNoticeSummary::of(
      {record(midnight - 60, Kind::notified), record(midnight, Kind::memoryNotified),
       record(noon, Kind::readFailed), record(noon - 1, Kind::notified), record(noon + 9, Kind::notified)},
      noon);
  EXPECT_EQ(summary.todayCount, 2);
  EXPECT_EQ(summary.last, (MacNowNoticeSummary::Last{Kind::readFailed, noon}));
  EXPECT_EQ(MacNowNoticeSummary::of({record(noon + 1, Kind::notified)}, noon), MacNowNoticeSummary());
}
