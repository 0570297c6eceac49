#include <chrono>
#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <thread>

#include "AutoClean/AutoCleanStore.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "testsupport/ErrorOf.h"
#include "testsupport/Fork.h"
#include "testsupport/TestFolder.h"

using enum AutoCleanTargetKind;
using testing::IsEmpty;

namespace {

struct TestStore : TestFolder, AutoCleanStore {
  TestStore() : AutoCleanStore{path() / "store"} {}

  AutoCleanConfig configFrom(const std::string& text) const {
    write("store/config.json", text);
    const auto config = loadConfig();
    EXPECT_TRUE(config) << text;
    return config.value_or(AutoCleanConfig());
  }
  AutoCleanStoreError::Kind refusalOfUpdate() const {
    const auto error = errorOf(updateState([](auto&) { return true; }));
    return error ? error->kind : AutoCleanStoreError::failed;
  }
};

TrashLedgerEntry ledgerEntry() {
  return {.id = Uuid::random(),
          .kind = xcodeDerivedData,
          .originalPath = "/home/ann/code/build",
          .trashPath = "/home/ann/.local/share/Trash/files/b\xFFild",
          .identity = {.isDirectory = true,
                       .systemFileNumber = 0xFFFF'FFFF'FFFF'FFFF,
                       .modificationDate = Date{780'000'000.123456789}},
          .sizeBytes = 4096,
          .trashedAt = {790'000'000.1},
          .isOnlyOutput = true};
}

}  // namespace

TEST(AutoCleanStore, NeverTurnsCleanupOnFromDamagedSettings) {
  const TestStore store;
  const auto withBroken = [](const std::string& members) {
    return R"({"isEnabled": true, )" + members + "}";
  };
  for (const char* broken : {
           R"("disposal": "shred")",
           R"("enabledKinds": ["xcodeDerivedData", "photos"])",
           R"("staleAfterDays": 14.5)",
           R"("checkHour": "9")",
           R"("checkMinute": null)",
           R"("excludedWorkingFolders": "/home/ann")",
           R"("schemaVersion": 2)",
           R"("schemaVersion": "1")",
       }) {
    const AutoCleanConfig config = store.configFrom(withBroken(broken));
    EXPECT_FALSE(config.isEnabled) << broken;
    EXPECT_TRUE(config.wasPartlyUnreadable) << broken;
    EXPECT_EQ(config.enabledKinds.size(), 2u) << broken;
  }
  for (const char* text : {R"({"isEnabled": 1})", R"({"isEnabled": "true"})", R"({"isEnabled": null})"})
    EXPECT_TRUE(store.configFrom(text).wasPartlyUnreadable) << text;

  // What is missing or only out of range is no damage.
  const AutoCleanConfig config = store.configFrom(
      withBroken(R"("staleAfterDays": 999, "checkHour": 24, "checkMinute": -5, "enabledKinds": [])"));
  EXPECT_TRUE(config.isEnabled && !config.wasPartlyUnreadable);
  EXPECT_EQ(config,
            (AutoCleanConfig{.isEnabled = true, .enabledKinds = {}, .staleAfterDays = 180, .checkHour = 12}));
  EXPECT_EQ(store.configFrom("{}"), AutoCleanConfig());
}

TEST(AutoCleanStore, KeepsSettingsForTheirOwnerAlone) {
  const TestStore store;
  EXPECT_EQ(store.loadConfig(), AutoCleanConfig());
  EXPECT_FALSE(folderExists(store.directory)) << "reading must not make anything";
  ASSERT_TRUE(store.saveConfig({.isEnabled = true, .staleAfterDays = 1, .excludedWorkingFolders = {"/a"}}));
  EXPECT_EQ(FileStatus::of(store.directory)->permissions, 0700u);
  EXPECT_EQ(FileStatus::of(store.directory / "config.json")->permissions, 0600u);
  EXPECT_EQ(contentOf(store.directory / "config.json"), R"({
  "checkHour": 12,
  "checkMinute": 0,
  "disposal": "trashThenPurge",
  "enabledKinds": [
    "workspaceBuildOutput",
    "xcodeDerivedData"
  ],
  "excludedWorkingFolders": [
    "/a"
  ],
  "isEnabled": true,
  "schemaVersion": 1,
  "staleAfterDays": 3
})");
}

TEST(AutoCleanStore, ReadsBackEveryBitOfTheState) {
  const TestStore store;
  const AutoCleanState state = {
      .lastRunStartedAt = Date{791'234'567.000001},
      .lastSummary = AutoCleanRunSummary{.finishedAt = {791'234'568}, .trashedCount = 3},
      .workingFolders = {{"/home/ann/w\xC3\xB6rk", {791'000'000}}},
      .ledger = {ledgerEntry(), ledgerEntry()},
      .pendingCleanAudit = AutoCleanPendingCleanAudit{.recordID = Uuid::random(), .requestedBytes = 7},
      .pendingPurgeAudit = AutoCleanPendingPurgeAudit{.recordID = Uuid::random(), .failedBytes = 8}};
  ASSERT_TRUE(store.updateState([&](AutoCleanState& stored) {
    stored = state;
    return true;
  }));
  EXPECT_EQ(store.loadState(), state);
  EXPECT_FALSE(contentOf(store.directory / "state.json").contains("LowerBound"));
}

TEST(AutoCleanStore, LeavesToPeopleWhatEarlierVersionsMoved) {
  const TestStore store;
  ASSERT_TRUE(store.updateState([](AutoCleanState& stored) {
    stored.ledger = {ledgerEntry()};
    stored.ledger[0].isOnlyOutput = false;
    return true;
  }));
  EXPECT_TRUE(store.loadState()->ledger.at(0).isLeftToUser);
}

TEST(AutoCleanStore, ReadsTheStateOfEarlierVersions) {
  const TestStore store;
  store.write("store/state.json", R"({"lastRunStartedAt": 1, "lastSummary": {"couldNotPurgeTrash": false,
    "deletedBytes": 0, "deletedCount": 0, "failedCount": 0, "finishedAt": 2, "purgedBytes": 0, "purgedCount": 0,
    "skippedCount": 3, "trashedBytes": 0, "trashedCount": 0}, "ledger": [], "schemaVersion": 1,
    "workingFolders": []})");
  const auto state = store.loadState();
  ASSERT_TRUE(state && state->lastSummary);
  EXPECT_EQ(*state->lastSummary, (AutoCleanRunSummary{.finishedAt = {2}, .skippedCount = 3}));
}

TEST(AutoCleanStore, KeepsSettingsThatItReadOnlyInPartBesideTheNewOnes) {
  const TestStore store;
  const std::string later = R"({"excludedWorkingFolders": {"/home/ann": "always"}, "schemaVersion": 2})";
  store.write("store/config.json", later);
  AutoCleanConfig config = *store.loadConfig();
  config.isEnabled = true;
  for (int time = 0; time < 2; ++time) ASSERT_TRUE(store.saveConfig(config));
  EXPECT_FALSE(store.loadConfig()->wasPartlyUnreadable);
  std::vector<std::string> kept;
  for (const auto& file : std::filesystem::directory_iterator(store.directory.bytes()))
    if (file.path().filename() != "config.json") kept.push_back(contentOf(Path(file.path().native())));
  EXPECT_THAT(kept, testing::ElementsAre(later));
}

TEST(AutoCleanStore, LeavesFilesAloneThatItCannotRead) {
  const TestStore store;
  const std::string later = R"({"ledger": [], "workingFolders": [], "schemaVersion": 2})";
  for (const std::string& text : {later, std::string("[]"), std::string(), std::string(R"({"ledger": []})"),
                                  std::string(R"({"ledger": [{"id": 1}], "workingFolders": []})")}) {
    store.write("store/state.json", text);
    EXPECT_FALSE(store.loadState()) << text;
    EXPECT_TRUE(store.hasUnreadableFile()) << text;
    EXPECT_EQ(store.refusalOfUpdate(), AutoCleanStoreError::unreadableFileInPlace) << text;
    EXPECT_EQ(contentOf(store.directory / "state.json"), text);
  }
  EXPECT_FALSE(itemExists(store.directory / "lock"));
  store.write("store/state.json", R"({"ledger": [], "workingFolders": []})");
  EXPECT_EQ(store.loadState(), AutoCleanState());

  store.write("store/config.json", "{}" + std::string(files::largestOwnFile, ' '));
  EXPECT_TRUE(store.hasUnreadableFile()) << "the screens would wait for it";
  store.write("store/config.json", "[]");
  EXPECT_TRUE(store.hasUnreadableFile());
  EXPECT_EQ(errorOf(store.saveConfig({}))->kind, AutoCleanStoreError::unreadableFileInPlace);
  // A link may lead to somebody else's file.
  const Path elsewhere = store.write("elsewhere.json", "{}");
  std::filesystem::remove((store.directory / "config.json").bytes());
  std::filesystem::create_symlink(elsewhere.bytes(), (store.directory / "config.json").bytes());
  EXPECT_FALSE(store.loadConfig());
  EXPECT_FALSE(store.saveConfig({}));
  EXPECT_EQ(contentOf(elsewhere), "{}");
}

TEST(AutoCleanStore, LosesNoUpdateOfThreadsAndProcesses) {
  const TestStore store;
  constexpr int rounds = 10;
  const auto addFolders = [&] {
    for (int round = 0; round < rounds; ++round)
      EXPECT_TRUE(store.updateState([](AutoCleanState& state) {
        state.workingFolders.push_back({"/a", {}});
        return true;
      }));
  };
  Fork other(addFolders);
  std::thread thread(addFolders);
  addFolders();
  thread.join();
  EXPECT_TRUE(other.succeeded());
  EXPECT_EQ(store.loadState()->workingFolders.size(), 3u * rounds);
}

TEST(AutoCleanStore, GivesTheLockBackWhenAChangeIsNotWanted) {
  const TestStore store;
  const auto refuse = [](AutoCleanState& state) {
    state.lastRunStartedAt = Date{1};
    return false;
  };
  EXPECT_EQ(errorOf(store.updateState(refuse))->kind, AutoCleanStoreError::refused);
  EXPECT_FALSE(itemExists(store.directory / "state.json"));
  EXPECT_TRUE(store.updateState([](auto&) { return true; }));
  EXPECT_TRUE(itemExists(store.directory / "state.json"));

  const auto lock = store.takeRunLock(0);
  ASSERT_TRUE(lock);
  EXPECT_FALSE(store.takeRunLock(0)) << "two runs at once";
  EXPECT_TRUE(store.updateState([](auto&) { return true; })) << "a run updates the state";
}
