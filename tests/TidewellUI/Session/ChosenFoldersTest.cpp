#include <filesystem>
#include <gmock/gmock.h>
#include <sys/mount.h>

#include "TidewellUI/Session/CleanupIgnoreStore.h"
#include "TidewellUI/Session/CustomScanFolderStore.h"
#include "TidewellUI/Session/HomeAccessBookmarkStore.h"
#include "TidewellUI/Session/ScopedFolderAccess.h"
#include "foundation/HostFolders.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestHome.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

struct ChosenFoldersTest : testing::Test {
  TestHome home;
  Settings settings{home / "settings.json"};
  const std::string customBackup = std::string(CustomScanFolderStore::defaultStorageKey) + ".malformedBackup";
  const std::string homeBackup = std::string(HomeAccessBookmarkStore::defaultStorageKey) + ".malformedBackup";

  void SetUp() override { settings.set("tidewell.language", "en"); }
};

std::optional<std::string> said(const auto& store) {
  return wordsOf(*store.lastErrorMessage, {AppLanguage::english});
}

std::vector<std::string> names(const CustomScanFolderStore& store) {
  std::vector<std::string> names;
  for (const CustomScanFolder& folder : *store.folders) names.push_back(folder.displayName);
  return names;
}

}  // namespace

TEST_F(ChosenFoldersTest, KeepsAddedFoldersByNameAndEachOnce) {
  CustomScanFolderStore store(settings);
  for (const char* name : {"Part 10", "part 2"}) EXPECT_TRUE(store.addFolder(home.makeFolder(name)));
  EXPECT_THAT(names(store), ElementsAre("part 2", "Part 10"));
  const Uuid first = store.folders->at(0).id;
  EXPECT_TRUE(store.addFolder(home / "part 2/."));
  EXPECT_THAT(names(store), ElementsAre("part 2", "Part 10"));
  EXPECT_NE(store.folders->at(0).id, first);
  EXPECT_EQ(*CustomScanFolderStore(settings).folders, *store.folders);
  EXPECT_FALSE(store.removeFolder(first));
  EXPECT_TRUE(store.removeFolder(store.folders->at(0).id));
  EXPECT_THAT(names(CustomScanFolderStore(settings)), ElementsAre("Part 10"));
}

TEST_F(ChosenFoldersTest, SaysWhyAFolderCannotBeAdded) {
  CustomScanFolderStore store(settings);
  const Path file = home.write("file");
  const Path backups = home.makeFolder("Library/Application Support/MobileSync/Backup");
  const std::pair<Path, std::string> refusals[] = {
      {file,
       "Could not save custom scan folders: Selected item is not an accessible folder: " + file.bytes()},
      {home.path(),
       "Could not save custom scan folders: Selected folder is too broad or protected for cleanup scanning: "
           + home.path().bytes()},
      {backups, "Device backup and update folders can’t be added as custom folders."},
  };
  for (const auto& [folder, message] : refusals) {
    EXPECT_FALSE(store.addFolder(folder));
    EXPECT_EQ(said(store), message);
  }
  // Of several at once, a good one doesn't hide what was refused.
  EXPECT_TRUE(store.addFolders({backups, home.makeFolder("Projects")}));
  EXPECT_THAT(names(store), ElementsAre("Projects"));
  EXPECT_EQ(said(store), refusals[2].second);
  EXPECT_TRUE(store.addFolders({home.makeFolder("More")}));
  EXPECT_EQ(said(store), std::nullopt);
  EXPECT_FALSE(store.addFolders({backups}));
  store.clearError();
  EXPECT_EQ(said(store), std::nullopt);
}

TEST_F(ChosenFoldersTest, SaysThatFoldersOnUsbSticksCannotBeAdded) {
  if (!canMountPrivately()) GTEST_SKIP() << "This machine lets no test mount anything.";
  EXPECT_TRUE(Fork([&] {
                startPrivateMounts();
                const Path stick("/media/stick");
                ASSERT_EQ(mount("none", "/media", "tmpfs", 0, nullptr), 0);
                fs::create_directories((stick / "films").bytes());
                CustomScanFolderStore store(settings);
                for (const Path& folder : {stick, stick / "films"}) {
                  EXPECT_FALSE(store.addFolder(folder));
                  EXPECT_EQ(said(store), "Folders on other disks, such as USB sticks, can't be added.");
                }
              }).succeeded());
}

TEST_F(ChosenFoldersTest, SkipsFoldersThatChangedSinceTheyWereAdded) {
  std::vector<CustomScanFolder> folders;
  for (const char* name : {"gone", "replaced", "fine", "Documents"})
    folders.push_back(CustomScanFolder::of(home.makeFolder(std::string("Added/") + name)).value());
  fs::remove_all((home / "Added/gone").bytes());
  fs::rename((home / "Added/replaced").bytes(), (home / "elsewhere").bytes());
  home.makeFolder("Added/replaced");
  const auto resolution = CustomScanFolderResolution::of(folders);
  ASSERT_THAT(resolution.locations, SizeIs(2));
  EXPECT_EQ(resolution.locations[0].rootURL, home / "Added/fine");
  EXPECT_EQ(resolution.locations[0].safety, CleanupSafety::manualReview);
  EXPECT_FALSE(resolution.locations[0].isSelectedByDefault);
  EXPECT_THAT(
      resolution.skippedItems,
      ElementsAre(
          SkippedItem{home / "Added/gone", "No such file or directory", ItemCause::missing},
          SkippedItem{home / "Added/replaced",
                      "Custom folder stale bookmark. Remove and add this folder again before cleanup.",
                      ItemCause::changed}));
}

TEST_F(ChosenFoldersTest, TellsAMissingDiskFromAFolderThatMovedToANewOne) {
  const auto addedOnOtherDisk = [&](const std::string& name) {
    const Path folder = home.makeFolder("Added/" + name);
    return CustomScanFolder{.fallbackPath = folder.bytes(), .bookmarkData = {"1 abc 12 " + folder.bytes()}};
  };
  const std::vector folders = {addedOnOtherDisk("unmounted"), addedOnOtherDisk("moved")};
  home.write("Added/moved/file");
  EXPECT_THAT(CustomScanFolderResolution::of(folders).skippedItems,
              ElementsAre(testing::Field(&SkippedItem::cause, ItemCause::diskMissing),
                          SkippedItem::make(home / "Added/moved", CustomScanFolderResolution::staleReason)));
}

TEST_F(ChosenFoldersTest, KeepsWhatPeopleSaidWhenTheHomeGetsAnotherName) {
  const auto cacheIn = [](const auto& folder) {
    return CleanupCandidate::make({.url = folder / ".cache/app", .safety = CleanupSafety::safe});
  };
  EXPECT_TRUE(CustomScanFolderStore(settings).addFolder(home.makeFolder("Projects")));
  EXPECT_TRUE(CleanupIgnoreStore(settings).ignore(cacheIn(home), CleanupIgnoreDuration::untilShownAgain));

  const RenamedHome renamed(home);
  Settings later(renamed / "settings.json");
  const auto resolution = CustomScanFolderResolution::of(*CustomScanFolderStore(later).folders);
  ASSERT_THAT(resolution.locations, SizeIs(1));
  EXPECT_EQ(resolution.locations[0].rootURL, renamed / "Projects");
  EXPECT_TRUE(CleanupIgnoreStore(later).isIgnored(cacheIn(renamed).id));
}

TEST_F(ChosenFoldersTest, RecoversListsOnceTheyCanBeRead) {
  CustomScanFolderStore(settings).addFolder(home.makeFolder("Projects"));
  const std::string_view key = CustomScanFolderStore::defaultStorageKey;
  const Data good = settings.data(key).value();

  // A readable backup takes the place of a missing list.
  settings.set(customBackup, good);
  settings.remove(key);
  EXPECT_THAT(names(CustomScanFolderStore(settings)), ElementsAre("Projects"));

  // A damaged list is set aside, which is said once.
  settings.set(key, Data{"{"});
  EXPECT_THAT(said(CustomScanFolderStore(settings)).value(),
              HasSubstr("The saved folder list was backed up and reset: "));
  EXPECT_EQ(settings.data(customBackup), Data{"{"});
  EXPECT_EQ(said(CustomScanFolderStore(settings)), std::nullopt);
  EXPECT_EQ(settings.data(customBackup), Data{"{"}) << "that people were told of stays";

  // One bad entry costs no other.
  const Data partlyBad = {std::string(good.bytes).insert(1, "{},")};
  settings.set(key, partlyBad);
  const CustomScanFolderStore store(settings);
  EXPECT_THAT(names(store), ElementsAre("Projects"));
  EXPECT_THAT(said(store).value(), HasSubstr("Some custom scan folders could not be loaded."));
  EXPECT_EQ(settings.data(customBackup), partlyBad);
  EXPECT_THAT(names(CustomScanFolderStore(settings)), ElementsAre("Projects"));
}

TEST_F(ChosenFoldersTest, TakesOnlyTheUsersHomeForAccessToIt) {
  HomeAccessBookmarkStore store(settings);
  fs::create_directory_symlink(home.path().bytes(), (home / "link").bytes());
  const std::pair<Path, std::string_view> refusals[] = {
      {home.write("file"), "Selected item is not a folder: "},
      {home.makeFolder("Documents"), "Select your own home folder only: "},
      {home.path().parent(), "Select your own home folder only: "},
      {home / "link", "Select your own home folder only: "},
  };
  for (const auto& [folder, reason] : refusals) {
    EXPECT_FALSE(store.grantAccess(folder));
    EXPECT_EQ(said(store),
              "Could not save the access to the home folder: " + std::string(reason) + folder.bytes());
  }
  EXPECT_FALSE(store.isAuthorized());
  for (const Path& folder : {home / "./", home.makeFolder("Library")}) {
    EXPECT_TRUE(store.grantAccess(folder));
    EXPECT_EQ(store.resolvedBookmark()->grantedURL, folder.standardized());
    EXPECT_EQ(store.resolvedBookmark()->effectiveHomeDirectory, home.path());
  }
  EXPECT_FALSE(store.grantAccess(home / "Documents"));
  EXPECT_TRUE(HomeAccessBookmarkStore(settings).isAuthorized()) << "a refusal leaves it in force";
}

TEST_F(ChosenFoldersTest, GivesUpAccessToAHomeThatIsNoLongerTheSame) {
  HomeAccessBookmarkStore store(settings);
  const Path library = home.makeFolder("Library");
  store.grantAccess(library);
  fs::rename(library.bytes(), (home / "old").bytes());
  home.makeFolder("Library");
  EXPECT_EQ(store.resolvedBookmark(), std::nullopt);
  EXPECT_EQ(said(store), "Saved access to the home folder expired and was cleared. Grant access again.");

  store.grantAccess(library);
  fs::remove(library.bytes());
  EXPECT_EQ(store.resolvedBookmark(), std::nullopt);
  EXPECT_THAT(said(store).value(), HasSubstr("No such file or directory"));
  EXPECT_FALSE(HomeAccessBookmarkStore(settings).isAuthorized());
}

TEST_F(ChosenFoldersTest, ReadsAccessThatDoesNotNameTheHome) {
  const auto json = Json::parse(R"({"fallbackPath": "/home/mina", "bookmarkData": "", "createdAt": 1})");
  EXPECT_EQ(fromJson<HomeAccessBookmark>(*json)->effectiveHomeFallbackPath, "/home/mina");
}

TEST(FolderRefusals, GiveTheReasonOfTheInnermostFolder) {
  const FolderRefusals refusals({{Path("/a"), "outer"}, {Path("/a/b"), "inner"}});
  const std::pair<const char*, const char*> expected[] = {
      {"/a", "outer"}, {"/a/x", "outer"}, {"/a/b/c", "inner"}, {"/a/bc", "outer"}};
  for (const auto& [path, reason] : expected) EXPECT_EQ(refusals.reason(Path(path))->text, reason) << path;
  for (const char* path : {"/ab", "/", "relative"}) EXPECT_EQ(refusals.reason(Path(path)), nullptr) << path;
}
