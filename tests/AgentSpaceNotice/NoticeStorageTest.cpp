#include <fmt/format.h>
#include <fstream>
#include <gtest/gtest.h>
#include <sys/mount.h>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

#include "AgentSpaceNotice/Notice/NoticeStorage.h"
#include "foundation/FileLock.h"
#include "foundation/FileStatus.h"
#include "testsupport/Fork.h"
#include "testsupport/Mutator.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestFolder.h"
#include "testsupport/TestHome.h"

namespace {

constexpr Date now = {800'000'000};
constexpr double day = 86'400;

SessionTrace session(std::string id, double secondsAgo = 0) {
  return {.agent = AgentKind::codex, .sessionID = std::move(id), .lastSeen = now - secondsAgo};
}

NoticeRecord notice(double secondsAgo) {
  return {.id = Uuid::random(), .date = now - secondsAgo, .sessionID = "s"};
}

/// An update that adds a session and says whether it was written.
bool addSession(const NoticeStorage& storage, const std::string& id) {
  return storage.updateState(now, 0, [&](auto& traces, auto&) { traces.push_back(session(id)); });
}

std::vector<std::string> sessionsIn(const NoticeStorage& storage) {
  std::vector<std::string> names;
  for (const SessionTrace& trace : storage.loadTraces()) names.push_back(trace.sessionID);
  return names;
}

std::uint32_t permissionsOf(const Path& path) {
  return FileStatus::of(path).value().permissions;
}

}  // namespace

TEST(NoticeStorage, LeavesPlacesAsTheyAreForAnAgentWithAnotherHome) {
  const TestHome home;
  const TestFolder folder;
  const NoticeStorage storage = {.directory = folder.path()};
  SessionTrace trace = session("s");
  trace.sessionRoot = (home / "app").bytes();
  ASSERT_TRUE(storage.updateState(now, 0, [&](auto& traces, auto&) { traces = {trace}; }));
  const RenamedHome inContainer(home);
  ASSERT_TRUE(storage.updateState(now, 0, [](auto&, auto&) {}));
  EXPECT_EQ(storage.loadTraces().at(0), trace);
}

TEST(NoticeStorage, WritesTheFormThatBothProgramsShare) {
  const TestFolder folder;
  const NoticeStorage storage = {.directory = folder / "deep" / "state"};
  SessionTrace full = {.agent = AgentKind::claudeCode,
                       .sessionID = "é",
                       .sessionRoot = "/a/b",
                       .sessionRootRealPath = "/c",
                       .workingFolder = "/a/\xFF",
                       .lastSeen = now - 0.25,
                       .lastNotifiedLevel = SpaceLevel::low,
                       .lastNotifiedAt = now,
                       .lastNotifiedFreeBytes = 5,
                       .lastEmptySearchAt = now,
                       .lastInconclusiveSearchAt = now,
                       .agentProcessID = 7,
                       .lastMemoryNotifiedLevel = MemoryPressureLevel::critical,
                       .lastMemoryNotifiedAt = now,
                       .lastMemoryNoticeWasListed = true,
                       .lastMemoryNormalSeenAt = now,
                       .subagentNotes = {{{"sub", SpaceLevel::caution, {}}}}};
  const NoticeRecord record = {.id = *Uuid::parse("c56a4180-65aa-42ec-a945-5fd21dec0538"),
                               .date = now,
                               .kind = NoticeRecord::Kind::memoryNotified,
                               .agent = AgentKind::antigravity,
                               .sessionID = "s",
                               .memoryLevel = MemoryPressureLevel::warning,
                               .sessionProcessBytesIsLowerBound = false};
  ASSERT_TRUE(storage.updateState(now, 0, [&](auto& traces, auto& records) {
    traces = {session("s"), full};
    records = {record};
  }));
  EXPECT_EQ(
      contentOf(storage.directory / "state.json"),
      R"({"notices":[{"agent":"antigravity","candidateBytesIsLowerBound":false,"date":800000000.0,)"
      R"("id":"C56A4180-65AA-42EC-A945-5FD21DEC0538","kind":"memoryNotified","memoryLevel":2,)"
      R"("sessionID":"s","sessionProcessBytesIsLowerBound":false}],)"
      R"("sessions":[{"agent":"codex","lastSeen":800000000.0,"sessionID":"s"},)"
      R"({"agent":"claude-code","agentProcessID":7,"lastEmptySearchAt":800000000.0,)"
      R"("lastInconclusiveSearchAt":800000000.0,"lastMemoryNormalSeenAt":800000000.0,)"
      R"("lastMemoryNoticeWasListed":true,"lastMemoryNotifiedAt":800000000.0,"lastMemoryNotifiedLevel":4,)"
      R"("lastNotifiedAt":800000000.0,"lastNotifiedFreeBytes":5,"lastNotifiedLevel":2,)"
      R"("lastSeen":799999999.75,"sessionID":"é","sessionRoot":"\/a\/b","sessionRootRealPath":"\/c",)"
      R"("subagentNotes":[{"agentID":"sub","spaceLevel":1}],"workingFolder":"\/a\/\udcff"}]})");
  EXPECT_EQ(storage.loadTraces(), (std::vector{session("s"), full}));
  EXPECT_EQ(storage.loadRecords(), std::vector{record});
  EXPECT_EQ(permissionsOf(folder / "deep"), 0700u);
  EXPECT_EQ(permissionsOf(storage.directory), 0700u);
  EXPECT_EQ(permissionsOf(storage.directory / "state.json"), 0600u);
  EXPECT_EQ(permissionsOf(storage.directory / "lock"), 0600u);
}

TEST(NoticeStorage, LetsNoAgentWaitForTheDisk) {
  const TestFolder folder;
  const NoticeStorage storage = {.directory = folder.path()};
  for (const unsigned call : {SYS_fsync, SYS_fdatasync, SYS_syncfs}) {
    Fork session([&] {
      takeAwayCall(call, EIO);
      EXPECT_TRUE(storage.hasRoom());
      EXPECT_TRUE(addSession(storage, "s"));
    });
    EXPECT_TRUE(session.succeeded()) << call;
  }
}

TEST(NoticeStorage, RecordsOnAFullDiskToo) {
  if (!canMountPrivately()) GTEST_SKIP() << "this machine lets tests mount nothing";
  const TestFolder folder;
  const auto fill = [&](const char* name) {
    std::ofstream file((folder / name).bytes());
    while (file.put('x').flush()) {
    }
  };
  EXPECT_TRUE(Fork([&] {
                startPrivateMounts();
                ASSERT_EQ(mount("none", folder.path().c_str(), "tmpfs", 0, "size=200k"), 0);
                const NoticeStorage known = {.directory = folder / "known"},
                                    fresh = {.directory = folder / "new"};
                ASSERT_TRUE(addSession(known, "before"));
                fill("rest");
                EXPECT_FALSE(fresh.hasRoom() || addSession(fresh, "s"));
                for (const char* session : {"first", "second", "third"}) {
                  EXPECT_TRUE(known.hasRoom());
                  EXPECT_TRUE(addSession(known, session));
                  fill(session);
                }
                EXPECT_EQ(known.loadTraces().size(), 4u);
              }).succeeded());
}

TEST(NoticeStorage, KeepsWhatItDoesNotUnderstand) {
  const TestFolder folder;
  const NoticeStorage storage = {.directory = folder.path()};
  folder.write("state.json", fmt::format(R"({{"later": 1, "sessions": [5, {{"lastSeen": {0}, "agent": "new"}},
      {{"lastSeen": "today"}}, {{"agent": "codex", "sessionID": "s", "lastSeen": {0}, "later": 1}}],
      "notices": [{{"date": {0}, "kind": "new", "x": [1.5, null]}}, {{"date": true}}, 7]}})",
                                         now.seconds));
  ASSERT_TRUE(storage.updateState(now, 0, [&](auto&, auto& records) { records.push_back(notice(0)); }));
  const Json state = Json::parse(contentOf(folder / "state.json")).value();
  EXPECT_EQ(*state.member("sessions"),
            Json::parse(fmt::format(R"([{{"agent": "codex", "sessionID": "s", "lastSeen": {0}}},
                                        {{"agent": "new", "lastSeen": {0}}}])",
                                    now.seconds))
                .value());
  const Json::Array& notices = *state.member("notices")->array();
  ASSERT_EQ(notices.size(), 4u);
  EXPECT_EQ(
      Json(Json::Array(notices.begin() + 1, notices.end())),
      Json::parse(fmt::format(R"([{{"date": true}}, 7, {{"date": {}, "kind": "new", "x": [1.5, null]}}])",
                              now.seconds))
          .value());
}

TEST(NoticeState, DropsWhatIsTooOldOrTooMuch) {
  NoticeState state = {.traces = {session("kept", day), session("old", day + 1), session("future", -5)},
                       .records = {notice(30 * day), notice(30 * day + 1), notice(-5)},
                       .preservedSessions = {{1, now - day}, {2, now - day - 1}, {3, {}}},
                       .preservedNotices = {{1, now - 30 * day - 1}, {2, now}, {3, {}}}};
  state.dropOutdated(now);
  EXPECT_EQ(state.traces, (std::vector{session("kept", day), session("future", -5)}));
  EXPECT_EQ(state.records.size(), 2u);
  EXPECT_EQ(state.preservedSessions, (std::vector<PreservedStateElement>{{1, now - day}}));
  EXPECT_EQ(state.preservedNotices, (std::vector<PreservedStateElement>{{3, {}}, {2, now}}));

  // 250 notices of both kinds, newest first, and one without a date: the 200 newest stay, oldest first.
  state = {.preservedNotices = {{0, {}}}};
  for (int age = 0; age < 250; ++age) {
    if (age % 2 == 0) state.records.push_back(notice(age));
    if (age % 2 == 1) state.preservedNotices.push_back({age, now - age});
  }
  state.dropOutdated(now);
  ASSERT_EQ(state.records.size(), 100u);
  ASSERT_EQ(state.preservedNotices.size(), 100u);
  EXPECT_EQ(state.records.front().date, now - 198);
  EXPECT_EQ(state.records.back().date, now);
  EXPECT_EQ(state.preservedNotices.front().date, now - 199);
}

TEST(NoticeStorage, ReplacesAnUnreadableStateOnlyWhereItMay) {
  for (const char* text :
       {"", "{}", "[]", "null", R"({"sessions": []})", R"({"sessions": [], "notices": {}})",
        R"({"sessions": [], "notices": [1e999]})", R"({"sessions": [], "notices": []} x)"}) {
    const TestFolder folder;
    folder.write("state.json", text);
    EXPECT_FALSE(addSession({.directory = folder.path()}, "s")) << text;
    EXPECT_EQ(contentOf(folder / "state.json"), text);
    EXPECT_FALSE(itemExists(folder / "lock"));

    const NoticeStorage replacing = {.directory = folder.path(), .replacesUnreadableState = true};
    EXPECT_TRUE(addSession(replacing, "s")) << text;
    EXPECT_EQ(sessionsIn(replacing), std::vector<std::string>{"s"});
  }
}

TEST(NoticeStorage, NeverFollowsOrReplacesALink) {
  const TestFolder folder;
  const NoticeStorage real = {.directory = folder / "real"};
  ASSERT_TRUE(addSession(real, "s"));
  ASSERT_TRUE(real.saveConfig({.isEnabled = false}));
  const std::string state = contentOf(real.directory / "state.json");

  const NoticeStorage storage = {.directory = folder.makeFolder("linked"), .replacesUnreadableState = true};
  for (const char* name : {"state.json", "config.json"})
    ASSERT_EQ(symlink((real.directory / name).c_str(), (storage.directory / name).c_str()), 0);
  EXPECT_EQ(storage.loadState().error(), NoticeStorage::Unusable::notRegularFile);
  EXPECT_TRUE(storage.loadTraces().empty());
  EXPECT_FALSE(addSession(storage, "t"));
  EXPECT_EQ(storage.loadConfigIfReadable(), std::nullopt);
  EXPECT_EQ(storage.loadConfig(), NoticeConfig());
  EXPECT_FALSE(storage.saveConfig({}));
  EXPECT_TRUE(FileStatus::of(storage.directory / "state.json").value().isLink());
  EXPECT_EQ(contentOf(real.directory / "state.json"), state);
  EXPECT_EQ(real.loadConfig(), (NoticeConfig{.isEnabled = false}));
}

TEST(NoticeStorage, ChangesNothingWithoutTheLock) {
  const TestFolder folder;
  const NoticeStorage storage = {.directory = folder.path()};
  {
    const auto held = FileLock::take(folder / "lock", 0);
    ASSERT_TRUE(held);
    EXPECT_FALSE(
        storage.updateState(now, 0.01, [](auto&, auto&) { ADD_FAILURE() << "called without the lock"; }));
  }
  EXPECT_FALSE(itemExists(folder / "state.json"));
  EXPECT_TRUE(addSession(storage, "s"));
}

TEST(NoticeStorage, SavesSettingsForBothPrograms) {
  const TestFolder folder;
  const NoticeStorage storage = {.directory = folder / "state"};
  EXPECT_EQ(storage.loadConfigIfReadable(), NoticeConfig());
  const NoticeConfig config = {.isEnabled = false, .thresholds = {30'000'000'000, 5'000'000'000}};
  ASSERT_TRUE(storage.saveConfig(config));
  EXPECT_EQ(storage.loadConfigIfReadable(), config);
  EXPECT_EQ(contentOf(storage.directory / "config.json"), R"({
  "isEnabled": false,
  "memoryNoticeEnabled": true,
  "thresholds": {
    "cautionBytes": 30000000000,
    "lowBytes": 5000000000
  }
})");
  EXPECT_EQ(permissionsOf(storage.directory), 0700u);
  EXPECT_EQ(permissionsOf(storage.directory / "config.json"), 0600u);
  folder.write("state/config.json", "[]");
  EXPECT_EQ(storage.loadConfigIfReadable(), std::nullopt);
  EXPECT_EQ(storage.loadConfig(), NoticeConfig());
}

TEST(NoticeState, LosesNoEntryOfADamagedFile) {
  const NoticeState whole = {.traces = {session("s"), session("t", 5)},
                             .records = {notice(0), notice(7)},
                             .preservedSessions = {{Json("later"), {}}},
                             .preservedNotices = {{JsonObject{{"date", 5}}, Date{5}}}};
  const std::string document = whole.toJson().write({.escapesSlash = true}).value();
  size_t read = 0;
  for (size_t round = 0; round < Mutator::rounds(10'000); ++round) {
    Mutator mutator(
        round, {"null", "{}", "[]", "1e308", "-1", "\"date\":", "\"lastSeen\":", "\"sessions\":", "true"});
    const std::string text = mutator.damaged(document);
    const auto state = NoticeState::parse(text);
    if (!state) continue;
    ++read;
    const Json json = Json::parse(text).value();
    ASSERT_EQ(state->traces.size() + state->preservedSessions.size(),
              json.member("sessions")->array()->size());
    ASSERT_EQ(state->records.size() + state->preservedNotices.size(),
              json.member("notices")->array()->size());
    ASSERT_EQ(NoticeState::parse(state->toJson().write().value()), state) << text;
  }
  EXPECT_GT(read, 0u);
}
