#include <algorithm>
#include <filesystem>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>

#include "CleanerCore/History/CleanupAuditChainReport.h"
#include "CleanerCore/History/CleanupAuditStore.h"
#include "foundation/FileLock.h"
#include "foundation/FileStatus.h"
#include "foundation/HostFolders.h"
#include "testsupport/Fork.h"
#include "testsupport/TestFolder.h"

using testing::ElementsAre;
using testing::IsEmpty;
using enum CleanupAuditChainStatus;

namespace {

using Entries = std::vector<CleanupAuditEntry>;

CleanupAuditEntry cleanupAt(double time) {
  return {.id = Uuid::random(), .occurredAt = {time}, .mode = CleaningMode::moveToTrash, .affectedBytes = 7};
}

/// One whose text in a history takes `size` bytes and little more.
CleanupAuditEntry largeCleanupAt(double time, size_t size) {
  CleanupAuditEntry entry = cleanupAt(time);
  entry.failureReasons = {std::string(size, 'x')};
  return entry;
}

std::vector<double> timesOf(const Entries& entries) {
  std::vector<double> times;
  for (const auto& entry : entries) times.push_back(entry.occurredAt.seconds);
  return times;
}

std::string textOf(const Entries& entries, JsonStyle style = {.pretty = true}) {
  return toJson(entries).write(style).value();
}

std::string textNested(size_t levels) {
  return std::string(levels, '[') + std::string(levels, ']');
}

/// A store in a folder of its own.
struct TestStore : TestFolder, CleanupAuditStore {
  TestStore() : CleanupAuditStore(path() / "log.json") {}
  explicit TestStore(const std::string& text) : TestStore() { write("log.json", text); }

  CleanupAuditChainReport check() const { return CleanupAuditChainReport::verifying(loadEntries()); }
  /// What lies beside the history, by the names that it got: "undecodable".
  std::vector<std::string> reasonsAside() const {
    std::vector<std::string> reasons;
    for (const auto& item : std::filesystem::directory_iterator(path().bytes())) {
      const std::string name = item.path().filename();
      if (name.starts_with("log.json.")) reasons.push_back(name.substr(9, name.find('-') - 9));
    }
    return reasons;
  }
};

}  // namespace

TEST(CleanupAuditStore, StandsAmongPebblosOwnData) {
  EXPECT_EQ(CleanupAuditStore::defaultFileURL(),
            HostFolders().home() / ".local/share/Tidewell/cleanup-audit-log.json");
}

TEST(CleanupAuditStore, LinksEachEntryToTheOneBefore) {
  const TestStore store;
  EXPECT_THAT(store.loadEntries(), IsEmpty());
  const auto first = cleanupAt(1);
  EXPECT_TRUE(store.appendReportingSuccess(first));
  EXPECT_TRUE(store.appendReportingSuccess(cleanupAt(2)));
  const auto [written, isWritten] = store.appendReturningEntries(cleanupAt(3));
  EXPECT_TRUE(isWritten);
  EXPECT_THAT(timesOf(written), ElementsAre(3, 2, 1));
  EXPECT_EQ(written.back(), first.chained({}));
  EXPECT_EQ(store.check(), (CleanupAuditChainReport{intact, 3}));
  EXPECT_EQ(store.loadEntries(2), Entries(written.begin(), written.begin() + 2));
  EXPECT_THAT(store.loadEntries(0), IsEmpty());
  // What another process reads, from the text alone.
  EXPECT_EQ(fromJson<Entries>(Json::parse(contentOf(store.fileURL())).value()), written);
  EXPECT_EQ(contentOf(store.fileURL()), textOf(written));
}

TEST(CleanupAuditStore, KeepsItsChainWhenTheClockIsSetBack) {
  const TestStore store;
  for (const double time : {8.0, 10.0, 11.0, 9.5, 7.0, 10.5}) store.append(cleanupAt(time));
  EXPECT_THAT(timesOf(store.loadEntries()), ElementsAre(11, 10.5, 10, 9.5, 8, 7));
  EXPECT_EQ(store.check(), (CleanupAuditChainReport{intact, 6}));
}

TEST(CleanupAuditStore, NeverMakesAChangedEntryLookSound) {
  auto entries = CleanupAuditChainLink::rechain({cleanupAt(14), cleanupAt(13), cleanupAt(12), cleanupAt(11)});
  entries[1].affectedBytes++;
  entries[2].chainLink->detailDigest.reset();
  const TestStore store(textOf(entries));
  EXPECT_EQ(store.check(), (CleanupAuditChainReport{broken, 3, 0, entries[1].id, 1}));
  EXPECT_TRUE(store.appendReportingSuccess(cleanupAt(1)));
  EXPECT_EQ(store.check(), (CleanupAuditChainReport{broken, 4, 0, entries[1].id, 1}));
}

TEST(CleanupAuditStore, KeepsTwoEntriesOfOneIdAndOneTime) {
  const TestStore store;
  const auto entry = cleanupAt(5);
  auto earlier = entry;
  earlier.occurredAt = {4};
  for (const auto& each : {entry, entry, earlier}) EXPECT_TRUE(store.appendReportingSuccess(each));
  EXPECT_THAT(timesOf(store.loadEntries()), ElementsAre(5, 5, 4));
  EXPECT_EQ(store.check(), (CleanupAuditChainReport{intact, 3}));
}

TEST(CleanupAuditStore, LinksTheFormThatItKeeps) {
  const TestStore store;
  auto entry = cleanupAt(1);
  entry.cleanedItems = {{.candidate = {.url = Path("/gone")}},
                        {.candidate = {.url = Path("/\xFF")}, .destinationURL = Path("/Trash/\xFF")}};
  entry.samplePaths = {"/gone"};
  store.append(entry);
  EXPECT_EQ(store.loadEntries(), Entries{entry.sanitizedForStorage().chained({})});
  EXPECT_EQ(store.check().status, intact);
}

TEST(CleanupAuditStore, LosesNothingWhenItIsKilled) {
  const TestStore store;
  for (const double time : {1.0, 2.0, 3.0}) store.append(cleanupAt(time));
  Entries before = store.loadEntries();
  double time = 4;
  killAtEveryMoment([&] { EXPECT_TRUE(store.appendReportingSuccess(cleanupAt(time))); },
                    [&] {
                      const Entries now = store.loadEntries();
                      ASSERT_TRUE(now.size() == before.size() || now.size() == before.size() + 1);
                      EXPECT_TRUE(std::ranges::equal(before.rbegin(), before.rend(), now.rbegin(),
                                                     now.rbegin() + static_cast<long>(before.size())));
                      before = now;
                      ++time;
                    });
  EXPECT_EQ(store.check().status, intact);
}

TEST(CleanupAuditStore, LosesNothingOfADamagedHistoryWhenItIsKilled) {
  const Entries entries = CleanupAuditChainLink::rechain({cleanupAt(2), cleanupAt(1)});
  std::string damaged = textOf(entries);
  damaged.insert(1, "3,");
  const TestStore store(damaged);
  killAtEveryMoment([&] { EXPECT_TRUE(store.appendReportingSuccess(cleanupAt(3))); },
                    [&] {
                      const Entries now = store.loadEntries();
                      const bool isAppended = now.size() == 3;
                      EXPECT_EQ(Entries(now.begin() + isAppended, now.end()), entries);
                      EXPECT_TRUE(contentOf(store.fileURL()) == damaged || !store.reasonsAside().empty());
                      store.write("log.json", damaged);
                    });
}

TEST(CleanupAuditStore, LosesNothingWhenManyAppendAtOnce) {
  const TestStore store;
  const auto appendTwenty = [&](double start) {
    for (int number = 0; number < 20; ++number)
      EXPECT_TRUE(store.appendReportingSuccess(cleanupAt(start + number)));
  };
  {
    Fork one([&] { appendTwenty(0); });
    Fork other([&] { appendTwenty(10.5); });
    EXPECT_TRUE(one.succeeded());
    EXPECT_TRUE(other.succeeded());
  }
  {
    const std::jthread one([&] { appendTwenty(5); }), other([&] { appendTwenty(7); });
  }
  EXPECT_EQ(store.check(), (CleanupAuditChainReport{intact, 80}));
}

TEST(CleanupAuditStore, WaitsWhileAnotherComputerWrites) {
  const TestStore store, other;
  const std::string written = textOf(other.append(cleanupAt(1)));
  std::jthread here;
  {
    // A lock of the folder says nothing to others on a network disk.
    const auto lock = FileLock::take(store.path() / "cleanup-audit-log.lock", 0);
    ASSERT_TRUE(lock);
    here = std::jthread([&] { store.append(cleanupAt(2)); });
    usleep(100'000);
    store.write("log.json", written);
  }
  here.join();
  EXPECT_THAT(timesOf(store.loadEntries()), ElementsAre(2, 1));
}

TEST(CleanupAuditStore, SavesWhatCanBeReadAndKeepsTheRestAside) {
  const Entries sound = CleanupAuditChainLink::rechain({cleanupAt(2), cleanupAt(1)});
  const std::string one = toJson(sound[0]).write().value(), other = toJson(sound[1]).write().value();
  const auto around = [&](const std::string& damage) { return "[" + one + "," + damage + "," + other + "]"; };
  std::string many = "[0";
  for (int count = 0; count < 9998; ++count) many += ",0";
  const struct {
    const char* fault;
    std::string text;
    size_t saved;
    const char* reason;
  } cases[] = {
      {"a number", around("3"), 2, "undecodable"},
      {"nothing", around("null"), 2, "undecodable"},
      {"a bad entry", around(R"({"id": null, "x": [1, {"y": null}]})"), 2, "undecodable"},
      {"64 levels", around(textNested(64)), 2, "undecodable"},
      {"65 levels", around(textNested(65)), 0, "undecodable"},
      {"endless levels", std::string(500'000, '['), 0, "undecodable"},
      {"10,000 values", around(many + "]"), 2, "undecodable"},
      {"10,001 values", around(many + ",0]"), 0, "undecodable"},
      {"half a file", around("3").substr(0, one.size() + 20), 0, "undecodable"},
      {"an object", one, 0, "undecodable"},
      {"no text", std::string(100, '\0'), 0, "undecodable"},
      {"too much", textOf(sound) + std::string((1 << 20) + 1 - textOf(sound).size(), ' '), 0, "oversized"},
  };
  for (const auto& [fault, text, saved, reason] : cases) {
    const TestStore store(text);
    EXPECT_EQ(store.loadEntries().size(), saved) << fault;
    EXPECT_EQ(contentOf(store.fileURL()), text) << fault;
    EXPECT_TRUE(store.appendReportingSuccess(cleanupAt(3))) << fault;
    EXPECT_EQ(store.loadEntries().size(), saved + 1) << fault;
    EXPECT_EQ(store.check().status, intact) << fault;
    EXPECT_THAT(store.reasonsAside(), ElementsAre(reason)) << fault;
    EXPECT_TRUE(store.appendReportingSuccess(cleanupAt(4))) << fault;
    EXPECT_EQ(store.reasonsAside().size(), 1) << fault;
  }
  const std::string fits = textOf(sound);
  EXPECT_EQ(TestStore(fits + std::string((1 << 20) - fits.size(), ' ')).loadEntries(), sound);
}

TEST(CleanupAuditStore, MovesAsideWhatIsNoFile) {
  for (const char* kind : {"folder", "link", "pipe"}) {
    const TestStore store;
    if (*kind == 'f') store.makeFolder("log.json");
    if (*kind == 'l') std::filesystem::create_symlink("elsewhere", store.fileURL().bytes());
    if (*kind == 'p') mkfifo(store.fileURL().c_str(), 0600);
    EXPECT_THAT(store.loadEntries(), IsEmpty()) << kind;
    EXPECT_TRUE(store.appendReportingSuccess(cleanupAt(1))) << kind;
    EXPECT_THAT(store.reasonsAside(), ElementsAre("unreadable")) << kind;
  }
}

TEST(CleanupAuditStore, WritesNothingOverADamagedHistoryThatCannotBeKept) {
  const TestFolder folder;
  // With anything added, the name is too long for the disk.
  const Path file = folder.write(std::string(250, 'h'), "damaged");
  EXPECT_FALSE(CleanupAuditStore(file).appendReportingSuccess(cleanupAt(1)));
  EXPECT_EQ(contentOf(file), "damaged");
}

TEST(CleanupAuditStore, BringsOnlyThatIntoItsFormOfWhichNothingIsLost) {
  const auto entries = CleanupAuditChainLink::rechain({cleanupAt(2), cleanupAt(1)});
  const std::string form = textOf(entries);
  const TestStore compact(textOf(entries, {}));
  EXPECT_EQ(compact.loadEntries(), entries);
  EXPECT_EQ(contentOf(compact.fileURL()), form);

  for (const char* member :
       {"\"later\": 1,", "\"isAffectedBytesLowerBound\": false,", "\"trigger\": \"later\","}) {
    std::string text = form;
    text.insert(text.find('{') + 1, member);
    const TestStore store(text);
    EXPECT_EQ(store.loadEntries().size(), 2) << member;
    EXPECT_EQ(contentOf(store.fileURL()), text) << member;
    EXPECT_TRUE(store.appendReportingSuccess(cleanupAt(3)));
    EXPECT_THAT(store.reasonsAside(), IsEmpty()) << member;
  }
}

TEST(CleanupAuditStore, DropsTheOldestBeyondItsLimits) {
  Entries entries;
  for (int time = 150; time > 0; --time) entries.push_back(cleanupAt(time));
  const TestStore store(textOf(entries));
  EXPECT_EQ(store.loadEntries(10).size(), 10);
  EXPECT_EQ(store.loadEntries(1000).size(), 100);
  EXPECT_FALSE(store.appendReportingSuccess(cleanupAt(0)));
  EXPECT_EQ(store.loadEntries().back().occurredAt, Date{51});
  EXPECT_TRUE(store.appendReportingSuccess(cleanupAt(200)));
  EXPECT_EQ(store.loadEntries().back().occurredAt, Date{52});

  const TestStore large;
  for (const double time : {1.0, 2.0, 3.0})
    EXPECT_TRUE(large.appendReportingSuccess(largeCleanupAt(time, 400'000)));
  EXPECT_THAT(timesOf(large.loadEntries()), ElementsAre(3, 2));
  for (const double time : {4.0, 2.5})
    EXPECT_FALSE(large.appendReportingSuccess(largeCleanupAt(time, 1 << 20)));
  EXPECT_THAT(timesOf(large.loadEntries()), ElementsAre(3, 2));
  EXPECT_EQ(large.check().status, intact);

  EXPECT_FALSE(large.appendReportingSuccess(cleanupAt(5), 0));
  EXPECT_EQ(contentOf(large.fileURL()), "[]");
}

TEST(CleanupAuditStore, LinksAReplacedHistoryAnew) {
  const TestStore store;
  store.append(cleanupAt(9));
  store.replaceAll({cleanupAt(1), cleanupAt(3), cleanupAt(2)});
  EXPECT_THAT(timesOf(store.loadEntries()), ElementsAre(3, 2, 1));
  EXPECT_EQ(store.check(), (CleanupAuditChainReport{intact, 3}));
}
