/*
 * Exercises hiding cleanup candidates for a while: which durations a candidate allows, and how the
 * ignore store orders, expires, replaces and removes what is hidden. The fixture gives its tests a
 * clock moved by hand and a settings file in a folder of their own. Several tests change one store
 * and then build another over the same settings, which shows what was kept and not just what the
 * first one remembers. Others damage the stored list or the file first, and follow the message
 * about the loss until it has been told.
 */
#include <filesystem>
#include <gmock/gmock.h>

#include "TidewellUI/Session/CleanupIgnoreStore.h"
#include "foundation/MainQueue.h"
#include "testsupport/TestClock.h"
#include "testsupport/TestFolder.h"

using enum CleanupIgnoreDuration;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr std::string_view key = CleanupIgnoreStore::defaultStorageKey;
// Before the store overwrites a list that it couldn't read in full, the old bytes go under this
// key.
const std::string backupKey = std::string(key) + ".malformedBackup";

CleanupCandidate candidate(std::string_view path, CleanupCategory category = CleanupCategory::userCaches,
                           CleanupSafety safety = CleanupSafety::safe) {
  return CleanupCandidate::make(
      {.url = Path(std::string(path)), .category = category, .sizeBytes = 5, .safety = safety});
}

struct CleanupIgnoreStoreTest : testing::Test {
  TestClock clock;
  TestFolder folder;
  // Declared after folder, since members are initialised in order of declaration and the path is
  // built from it.
  Settings settings{folder / "settings.json"};
};

}  // namespace

TEST(IgnoreDurations, AreThoseThatTheThingAllows) {
  struct Case {
    CleanupCandidate hidden;
    std::vector<CleanupIgnoreDuration> options;
    CleanupIgnoreDuration usual;
  };
  // Hiding until shown again depends on both category and safety: userCaches loses it at
  // manualReview, and packageManagerCaches lacks it even when safe. The last row is a
  // customFolder, but its path inside MobileSync/Backup rules out every option, as for
  // deviceBackups. The usual duration is oneWeek even where no option is left, so it doesn't prove
  // that hiding is allowed.
  const Case cases[] = {
      {candidate("/h/cache"), {oneDay, oneWeek, untilShownAgain}, untilShownAgain},
      {candidate("/h/cache", CleanupCategory::xcodeDeviceSupport, CleanupSafety::caution),
       {oneDay, oneWeek, untilShownAgain},
       untilShownAgain},
      {candidate("/h/cache", CleanupCategory::userCaches, CleanupSafety::manualReview),
       {oneDay, oneWeek},
       oneWeek},
      {candidate("/h/cache", CleanupCategory::packageManagerCaches), {oneDay, oneWeek}, oneWeek},
      {candidate("/h/file", CleanupCategory::customFolder), {oneDay, oneWeek}, oneWeek},
      {candidate("/h/phone", CleanupCategory::deviceBackups), {}, oneWeek},
      {candidate("/h/Library/Application Support/MobileSync/Backup/phone/part",
                 CleanupCategory::customFolder),
       {},
       oneWeek},
  };
  for (const auto& [hidden, options, usual] : cases) {
    EXPECT_EQ(ignoreDurationOptions(hidden), options) << hidden.id;
    EXPECT_EQ(defaultIgnoreDuration(hidden), usual) << hidden.id;
  }
}

TEST_F(CleanupIgnoreStoreTest, HidesThingsForExactlyAsLongAsAsked) {
  const auto day = candidate("/a"), week = candidate("/b"), always = candidate("/c");
  {
    CleanupIgnoreStore store(settings);
    EXPECT_TRUE(store.ignore(day, oneDay));
    EXPECT_TRUE(store.ignore(week, oneWeek));
    EXPECT_TRUE(store.ignore(always, untilShownAgain));
    // The same duration as just before, but this category doesn't allow it, so the store refuses
    // and the list stays at three.
    EXPECT_FALSE(store.ignore(candidate("/d", CleanupCategory::buildArchives), untilShownAgain));
    EXPECT_THAT(*store.items, SizeIs(3));
    // Half a second short of a day, so the item still holds. The next 0.5 makes exactly 86'400,
    // and at that instant it has already expired.
    clock.pass(86'399.5);
    EXPECT_TRUE(store.isIgnored(day.id));
    clock.pass(0.5);
    EXPECT_EQ(store.activeIDs(), (std::set{week.id, always.id}));
    EXPECT_THAT(*store.items, SizeIs(3)) << "what has expired goes with the next change";
  }
  // With the day that has passed this makes seven, so the week ends exactly now and a new store
  // loads only the item without an end.
  clock.pass(6 * 86'400);
  const CleanupIgnoreStore store(settings);
  EXPECT_THAT(*store.items, SizeIs(1));
  EXPECT_TRUE(store.isIgnored(always.id));
}

TEST_F(CleanupIgnoreStoreTest, ListsTheLatestFirstAndEachThingOnce) {
  CleanupIgnoreStore store(settings);
  // The clock stands still here, so both carry the same time. Plain character order would put
  // /item10 before /item2, but the list must show /item2 first.
  for (const char* path : {"/item10", "/item2"}) store.ignore(candidate(path), oneWeek);
  clock.pass(1);
  store.ignore(candidate("/late"), oneWeek);
  const auto paths = [&] {
    std::vector<std::string> paths;
    for (const auto& item : *store.items) paths.push_back(item.path);
    return paths;
  };
  EXPECT_THAT(paths(), ElementsAre("/late", "/item2", "/item10"));
  clock.pass(1);
  // Hiding a thing again replaces its entry: it moves to the front and takes the new duration,
  // even though that is shorter.
  store.ignore(candidate("/item2"), oneDay);
  EXPECT_THAT(paths(), ElementsAre("/item2", "/late", "/item10"));
  EXPECT_EQ(store.items->at(0).duration, oneDay);

  EXPECT_FALSE(store.removeItem("userCaches:/unknown"));
  EXPECT_TRUE(store.removeItem(candidate("/late").id));
  EXPECT_TRUE(store.removeAll());
  EXPECT_FALSE(store.removeAll());
  EXPECT_THAT(*CleanupIgnoreStore(settings).items, IsEmpty());
}

TEST_F(CleanupIgnoreStoreTest, SaysWhenTheDiskDoesNotKeepWhatIsHidden) {
  // With a plain file in the place of the folder, nothing can be written to full/settings.json.
  folder.write("full", "a file where the folder belongs");
  Settings refused(folder / "full/settings.json");
  CleanupIgnoreStore store(refused);
  // A disk that refuses is no failure here: the item is hidden in memory, and only the message
  // tells that it won't last.
  EXPECT_TRUE(store.ignore(candidate("/a"), oneWeek));
  EXPECT_TRUE(store.isIgnored(candidate("/a").id));
  EXPECT_THAT(store.lastErrorMessage->value().in({AppLanguage::english}),
              testing::EndsWith("They hold until the app closes."));
  std::filesystem::remove((folder / "full").bytes());
  // Once the way is free, any change makes the settings write all they hold, /a included. The
  // store hears of it through the main queue, which therefore has to run before the message goes.
  refused.set("another", true);
  EXPECT_TRUE(MainQueue::runUntil([&] { return !*store.lastErrorMessage; })) << "it's on the disk now";
  EXPECT_TRUE(store.ignore(candidate("/b"), oneWeek));
  EXPECT_EQ(*store.lastErrorMessage, std::nullopt);
  EXPECT_THAT(*CleanupIgnoreStore(refused).items, SizeIs(2));
}

TEST_F(CleanupIgnoreStoreTest, KeepsAListThatItCannotReadAndSaysSo) {
  // This is valid JSON, but its only entry has a number as id and lacks the other fields, so
  // nothing can be kept from it.
  const Data damaged = {"[{\"id\": 5}]"};
  settings.set(key, damaged);
  settings.set("tidewell.language", "en");
  CleanupIgnoreStore store(settings);
  EXPECT_THAT(
      store.lastErrorMessage->value().in({AppLanguage::english}),
      testing::StartsWith("Could not load the hidden items. The saved list was backed up and reset: "));
  EXPECT_EQ(settings.data(key), damaged) << "whoever starts next has to tell it, if nobody does now";
  // The first change moves the damaged bytes to the backup, saves a new list and clears the
  // message. Loading alone had left the stored list untouched.
  store.ignore(candidate("/a"), oneDay);
  EXPECT_EQ(*store.lastErrorMessage, std::nullopt);
  EXPECT_EQ(settings.data(backupKey), damaged);
  EXPECT_THAT(*CleanupIgnoreStore(settings).items, SizeIs(1));
}

TEST_F(CleanupIgnoreStoreTest, LosesNoMoreThanTheEntryThatItCannotRead) {
  settings.set("tidewell.language", "en");
  CleanupIgnoreStore(settings).ignore(candidate("/a"), untilShownAgain);
  std::string list = settings.data(key)->bytes;
  // insert changes list itself and returns it, so "[{…}]" becomes "[{},{…}]": an unreadable entry
  // in front of a good one.
  const Data damaged = {list.insert(1, "{},")};
  settings.set(key, damaged);
  {
    const CleanupIgnoreStore store(settings);
    EXPECT_TRUE(store.isIgnored(candidate("/a").id));
    EXPECT_THAT(store.untoldLoss().value().in({AppLanguage::english}),
                testing::StartsWith("Some hidden items could not be"));
  }
  CleanupIgnoreStore store(settings);
  ASSERT_TRUE(store.untoldLoss()) << "nobody has been told yet";
  // From here on the damaged list is in the backup, and a later store reports no loss but still
  // hides /a.
  store.noteLossWasTold();
  EXPECT_EQ(settings.data(backupKey), damaged);
  const CleanupIgnoreStore later(settings);
  EXPECT_FALSE(later.untoldLoss());
  EXPECT_TRUE(later.isIgnored(candidate("/a").id));
}

TEST_F(CleanupIgnoreStoreTest, SaysThatAllSettingsWereDamaged) {
  // Cut off inside a string, so the file as a whole can't be parsed, not just one list in it.
  const Path file = folder.write("damaged/settings.json", "{\"precious");
  Settings damaged(file);
  CleanupIgnoreStore store(damaged);
  const std::string message = store.untoldLoss().value().in({AppLanguage::english});
  EXPECT_THAT(message, testing::StartsWith("The settings were damaged"));
  EXPECT_THAT(message, testing::HasSubstr(".damaged-"));
  // The loss belongs to the settings and not to one store: each new store over them reports it
  // until any store notes that it was told.
  EXPECT_TRUE(CleanupIgnoreStore(damaged).untoldLoss()) << "nobody has been told yet";
  store.noteLossWasTold();
  EXPECT_FALSE(CleanupIgnoreStore(damaged).untoldLoss());

  // The link leads to a name that doesn't exist, so the path is taken but can't be read, which
  // gets a message other than the one for damage.
  std::filesystem::create_symlink("away", (folder / "link").bytes());
  Settings away(folder / "link");
  EXPECT_THAT(CleanupIgnoreStore(away).untoldLoss().value().in({AppLanguage::english}),
              testing::StartsWith("The settings can't be read now."));
}

TEST_F(CleanupIgnoreStoreTest, SaysThatSomethingWasLostAlsoWhenSomethingHasExpired) {
  settings.set("tidewell.language", "en");
  // Thirty days back with a duration of one day gives an entry that ended 29 days ago.
  const Date longAgo = Date::now() - 30 * 86'400.0;
  CleanupIgnoreStore(settings).ignore(candidate("/old"), oneDay, longAgo);
  std::string list = settings.data(key)->bytes;
  settings.set(key, Data{list.insert(1, "{},")});
  CleanupIgnoreStore store(settings);
  store.pruneExpired();
  // Unlike ignore, pruning must not clear the message, or the loss would go unseen.
  EXPECT_EQ(*store.lastErrorMessage, store.untoldLoss());
  EXPECT_TRUE(CleanupIgnoreStore(settings).untoldLoss()) << "whoever starts next still has to tell it";
}

TEST_F(CleanupIgnoreStoreTest, ReadsOlderEntriesWithoutADuration) {
  // The first entry has an end but no duration, the second a duration but no end.
  settings.set(key, Data{R"([
    {"id": "a", "displayName": "", "path": "/a", "category": "userLogs", "sizeBytes": 1, "ignoredAt": 5.0,
     "expiresAt": 6.0},
    {"id": "b", "displayName": "", "path": "/b", "category": "userLogs", "sizeBytes": 1,
     "ignoredAt": 799999999.0, "duration": "oneDay"}])"});
  const CleanupIgnoreStore store(settings);
  ASSERT_THAT(*store.items, SizeIs(2));
  // The later ignoredAt puts "b" first, and its missing end is worked out: 799'999'999 + 86'400 =
  // 800'086'399.
  EXPECT_EQ(store.items->at(0).expiresAt, Date{800'086'399});
  // Without a duration "a" counts as hidden until shown again, and its stored end of 6.0 is
  // dropped; otherwise it would have expired long ago.
  EXPECT_EQ(store.items->at(1).duration, untilShownAgain);
  EXPECT_EQ(store.items->at(1).expiresAt, std::nullopt);
}

TEST_F(CleanupIgnoreStoreTest, ChangesNothingWhenItCannotSave) {
  CleanupIgnoreStore store(settings);
  store.ignore(candidate("/a"), oneDay);
  const auto before = *store.items;
  // JSON has no infinity, so the list can't be encoded. Unlike with a disk that refuses, ignore
  // then returns false and the items stay as they were.
  EXPECT_FALSE(store.ignore(candidate("/b"), untilShownAgain, Date{std::numeric_limits<double>::infinity()}));
  EXPECT_EQ(*store.items, before);
  EXPECT_TRUE(store.lastErrorMessage->has_value());
}
