#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <map>
#include <sys/prctl.h>
#include <thread>
#include <unistd.h>

#include "CleanerCore/Safety/CleanupEligibilityPolicy.h"
#include "CleanerCore/Scan/StorageProfiles.h"
#include "CleanerCore/Scan/StorageScanner.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "foundation/RunningProcess.h"
#include "foundation/Task.h"
#include "testsupport/Fork.h"
#include "testsupport/TestHome.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;
using testing::UnorderedElementsAre;

namespace {

std::vector<std::string> namesOf(const std::vector<ScanLocation>& locations) {
  std::vector<std::string> names;
  for (const ScanLocation& location : locations) names.push_back(location.displayName);
  return names;
}

const std::vector<std::string> standardNames = {"~/Library/Caches", "~/Library/Logs", "Xcode DerivedData",
                                                "Simulator Caches", "Xcode iOS DeviceSupport"};

std::vector<std::string> standardAnd(const std::vector<std::string>& more) {
  auto names = standardNames;
  names.insert(names.end(), more.begin(), more.end());
  return names;
}

}  // namespace

TEST(StorageProfiles, OfferNothingTwice) {
  const TestHome home;
  EXPECT_EQ(namesOf(StorageProfiles::defaultLocations(ScanScope::full, home.path())), standardNames);

  const TestFolder elsewhere;
  for (const char* folder : {"Library/Caches/Homebrew", "Library/Caches/pip", ".cache", ".npm/_cacache",
                             ".cargo/registry/cache", "Library/iTunes/iPad Software Updates",
                             "Library/Developer/CoreSimulator/Devices/A/data/Library/Caches",
                             "Library/Developer/CoreSimulator/Devices/B/data"})
    home.makeFolder(folder);
  home.write("Library/Developer/CoreSimulator/Devices/device_set.plist");
  fs::create_directory_symlink("pip", (home / "Library/Caches/pypoetry").bytes());
  elsewhere.makeFolder("caches");
  fs::create_directory_symlink(elsewhere.path().bytes(), (home / ".gradle").bytes());

  const auto locations = StorageProfiles::defaultLocations(ScanScope::full, home.path());
  EXPECT_EQ(namesOf(locations),
            standardAnd({"~/.cache", "Homebrew Cache", "pip Cache", "npm Cache", "Cargo Registry Cache",
                         "iPad Software Updates", "Simulator Device Cache: A"}));
  EXPECT_THAT(locations[0].excludedChildNames, ElementsAre("homebrew", "pip"));

  const auto few = StorageProfiles::defaultLocations(ScanScope::standard, home.path());
  EXPECT_EQ(namesOf(few), standardAnd({"Simulator Device Cache: A"}));
  EXPECT_THAT(few[0].excludedChildNames, IsEmpty());
}

TEST(StorageProfiles, HaveTheRulesOfTheirKind) {
  const TestHome home;
  for (const char* folder : {".cache", ".npm/_cacache"}) home.makeFolder(folder);
  const auto locations = StorageProfiles::defaultLocations(ScanScope::full, home.path());
  constexpr double day = 86'400;
  const auto rules = [&](size_t index) {
    const ScanLocation& each = locations[index];
    return std::tuple(each.category, each.safety, each.isSelectedByDefault, each.minimumModificationAge,
                      each.preselectionMinimumAge, each.includesHiddenFiles, each.includesPackageDescendants);
  };
  using enum CleanupCategory;
  using enum CleanupSafety;
  EXPECT_EQ(rules(0), std::tuple(userCaches, safe, true, day, day, false, false));
  EXPECT_EQ(rules(1), std::tuple(userLogs, safe, true, day, day, false, false));
  EXPECT_EQ(rules(2), std::tuple(xcodeDerivedData, caution, true, 0, day, true, true));
  EXPECT_EQ(rules(3), std::tuple(simulatorCaches, caution, true, 0, day, true, true));
  EXPECT_EQ(rules(4), std::tuple(xcodeDeviceSupport, manualReview, false, day, 0, true, true));
  EXPECT_EQ(rules(5), std::tuple(developerToolCaches, manualReview, false, day, 0, true, true));
  EXPECT_EQ(rules(6), std::tuple(packageManagerCaches, manualReview, true, 0, day, true, true));
}

TEST(StorageProfiles, OfferWhatProgramsOfThisDesktopKeep) {
  const TestHome home;
  // What lies in a home, and as what it's offered: "+" is selected, "-" is not, "" is not offered. Nothing of
  // programs that may be running beside the tests.
  const std::pair<const char*, const char*> items[] = {
      {".cache/fontconfig", "+userCaches"},
      {".cache/mesa_shader_cache_db", "-userCaches"},
      {".cache/ksycoca6_en_x", "-userCaches"},
      {".local/share/xorg/Xorg.0.log.old", "+userLogs"},
      {".cache/shotwell/shotwell.log", "+userLogs"},
      {".cache/shotwell/folder.log/x", ""},
      {".xsession-errors", "+userLogs"},
      {".xsession-errors.old", "+userLogs"},
      {".xsession-errors.mine", ""},
      {".bun/install/cache", "-developerToolCaches"},
      {".cache/yarn", "-developerToolCaches"},
      {".cache/go-build", "+packageManagerCaches"},
      {".npm/_cacache", "+packageManagerCaches"},
      {".cache/pypoetry/cache", "+packageManagerCaches"},
      {".cache/pypoetry/virtualenvs", "-developerToolCaches"},
      {".local/share/pnpm/store", "-developerToolCaches"},
      {".pnpm-store/v3", "-developerToolCaches"},
      {".cache/JetBrains/Idea", "-developerToolCaches"},
      {".cargo/git/db", "-developerToolCaches"},
      {".cabal/packages", "-developerToolCaches"},
      {".cabal/bin", ""},
      {".cache/huggingface/hub", "-developerToolCaches"},
      {".cache/huggingface/xet", "-developerToolCaches"},
      {".cache/unheard-of", "-developerToolCaches"},
      {".cache/spotify", ""},
      {".config/Code/User", ""},
      {".local/share/xorg/notes", ""},
      {".local/share/gvfs-metadata/home.log", ""},
  };
  std::map<std::string, std::string> expected, found;
  for (const auto& [item, offer] : items) {
    const std::string path = item;
    const auto isPartOfPath = [&](const char* each) { return path.contains(each); };
    const bool isFile = std::ranges::any_of(std::array{".log", "ksycoca", ".xsession-errors"}, isPartOfPath);
    home.write(isFile ? path : path + "/file", "content");
    if (*offer) expected[item] = offer;
  }
  const Date inTwoDays = Date::now() + 2 * StorageProfiles::defaultMinimumAge;
  const auto locations = StorageProfiles::defaultLocations(ScanScope::full, home.path());
  const ScanReport report = StorageScanner().scan(locations, inTwoDays);
  for (const CleanupCandidate& each : report.candidates)
    found[std::string(*home.path().relativeName(each.url))] =
        (each.isSelectedByDefault ? "+" : "-") + std::string(rawValue(each.category));
  EXPECT_EQ(found, expected);
  EXPECT_EQ(report.candidates.size(), expected.size()) << "nothing twice";

  const CleanupEligibilityPolicy policy(locations, 100);
  for (const auto& [item, offer] : items) EXPECT_EQ(policy.isEligible(home / item), *offer != 0) << item;
  EXPECT_TRUE(report.fullyCovers(home / ".cache/fontconfig"));

  // What programs make again by themselves is always of today, and can go all the same.
  const ScanReport today = StorageScanner().scan(locations, Date::now() + 10);
  const auto isSelected = [&](const char* item) {
    const auto found = std::ranges::find(today.candidates, home / item, &CleanupCandidate::url);
    return found == today.candidates.end() ? "not offered" : found->isSelectedByDefault ? "yes" : "no";
  };
  EXPECT_STREQ(isSelected(".cache/fontconfig"), "yes");
  EXPECT_STREQ(isSelected(".cache/go-build"), "no");
}

TEST(StorageProfiles, OfferAPlaceByItsPartsWhenOneOfThemIsProtected) {
  const TestHome home;
  for (const char* file :
       {".cache/go-build/00/x", ".cache/go-build/fuzz/x", ".cache/deno/deps/x",
        ".cache/epiphany/WebKitCache/x", ".cache/epiphany/CacheStorage/x",
        ".cache/JetBrains/Idea/LocalHistory/x", ".cache/JetBrains/Idea/caches/x",
        ".cache/JetBrains/Idea/index/x", ".cache/JetBrains/Toolbox/x",
        ".cache/Google/AndroidStudio1/LocalHistory/x", ".cache/Google/AndroidStudio1/index/x"})
    home.write(file, "x");
  const auto locations = StorageProfiles::defaultLocations(ScanScope::full, home.path());
  const ScanReport report = StorageScanner().scan(locations, Date::now());
  std::vector<Path> offered;
  for (const CleanupCandidate& each : report.candidates) offered.push_back(each.url);
  EXPECT_THAT(offered, UnorderedElementsAre(
                           home / ".cache/go-build/00", home / ".cache/deno",
                           home / ".cache/epiphany/WebKitCache", home / ".cache/JetBrains/Idea/index",
                           home / ".cache/JetBrains/Toolbox", home / ".cache/Google/AndroidStudio1/index"));
}

TEST(StorageProfiles, FollowTheCacheFolderToALargerDisk) {
  const TestHome home;
  home.write("disk/fontconfig/x", "x");
  fs::create_directory_symlink("disk", (home / ".cache").bytes());
  const auto scan = [&] {
    return StorageScanner().scan(StorageProfiles::defaultLocations(ScanScope::full, home.path()),
                                 Date::now());
  };
  ASSERT_THAT(scan().candidates, SizeIs(1));
  EXPECT_EQ(scan().candidates[0].url, home / "disk/fontconfig");

  // Where nothing may be cleaned up, it says so once.
  fs::remove((home / ".cache").bytes());
  fs::create_directory_symlink("/usr/share", (home / ".cache").bytes());
  const ScanReport report = scan();
  EXPECT_THAT(report.candidates, IsEmpty());
  EXPECT_EQ(std::ranges::count(report.skippedItems, Path("/usr/share"), &SkippedItem::url), 1);
}

TEST(StorageProfiles, SelectNoCacheOfARunningProgram) {
  const TestHome home;
  home.makeFolder(".cache/qutebrowser");
  const auto isSelected = [&] {
    const auto locations = StorageProfiles::defaultLocations(ScanScope::standard, home.path());
    return locations.back().displayName == "qutebrowser Cache" && locations.back().isSelectedByDefault;
  };
  EXPECT_TRUE(isSelected());
  char before[16];
  prctl(PR_GET_NAME, before);
  prctl(PR_SET_NAME, "qutebrowser");
  EXPECT_FALSE(isSelected());
  prctl(PR_SET_NAME, before);

  if (getuid() != 0) return;  // Only root can play somebody else.
  const Fork somebodyElse([] {
    if (setresuid(65534, 65534, 65534) != 0) return;
    prctl(PR_SET_NAME, "qutebrowser");
    for (;;) pause();
  });
  while (std::ranges::count(*RunningProcess::all(), "qutebrowser", &RunningProcess::name) == 0)
    std::this_thread::yield();
  EXPECT_TRUE(isSelected());
}

TEST(StorageProfiles, SelectNoLogThatAProgramWritesInto) {
  const TestHome home;
  home.write(".xsession-errors.old");
  const std::ofstream open(home.write(".xsession-errors").bytes());
  std::map<std::string, bool> isInUse;
  for (const ScanLocation& location : StorageProfiles::defaultLocations(ScanScope::standard, home.path()))
    for (const std::string& name : location.includedChildNames) {
      isInUse[name] = location.isInUse;
      EXPECT_EQ(location.isSelectedByDefault, !location.isInUse) << name;
    }
  EXPECT_THAT(isInUse,
              ElementsAre(std::pair(".xsession-errors", true), std::pair(".xsession-errors.old", false)));
}

TEST(StorageProfiles, TellTheLogOfThisSessionFromOthersOfToday) {
  const TestHome home;
  home.write(".xsession-errors.old", "Earlier");
  std::ofstream open(home.write(".xsession-errors").bytes());
  open << "Now" << std::flush;
  const ScanReport report =
      StorageScanner().scan(StorageProfiles::defaultLocations(ScanScope::standard, home.path()), Date::now());
  std::map<std::string, ItemCause> causes;
  for (const SkippedItem& item : report.skippedItems)
    if (item.sizeBytes > 0) causes.emplace(item.url.name(), item.cause);
  EXPECT_THAT(causes, ElementsAre(std::pair(".xsession-errors", ItemCause::writtenBySession),
                                  std::pair(".xsession-errors.old", ItemCause::recentlyModified)));
}

TEST(StorageProfiles, AddNothingOnceCancelled) {
  const TestHome home;
  for (const char* folder :
       {"Library/Caches/pip", "Library/Developer/CoreSimulator/Devices/A/data/Library/Caches",
        "Library/Containers/com.example.editor/Data/Library/Caches"})
    home.makeFolder(folder);
  const auto looking = Task::detached(TaskPriority::userInitiated, [&] {
    Task::cancelCurrent();
    EXPECT_THAT(StorageProfiles::appContainerCacheResolution(home.path()).locations, IsEmpty());
    return StorageProfiles::defaultLocations(ScanScope::full, home.path());
  });
  EXPECT_EQ(namesOf(looking.wait()), standardNames);
}

TEST(AppContainerCacheResolution, FindsTheCachesOfOtherMakersApps) {
  const TestHome home;
  for (const char* folder : {"Library/Containers/com.example.editor/Data/Library/Caches",
                             "Library/Containers/com.apple.Safari/Data/Library/Caches",
                             "Library/Containers/com.example.empty/Data",
                             "Library/Group Containers/group.com.example/Library/Caches",
                             "Library/Containers/com.example.dangling/Data/Library"})
    home.makeFolder(folder);
  home.write("Library/Containers/com.example.odd/Data/Library/Caches");
  fs::create_symlink("nothing",
                     (home / "Library/Containers/com.example.dangling/Data/Library/Caches").bytes());
  const auto found = StorageProfiles::appContainerCacheResolution(home.path());
  EXPECT_THAT(namesOf(found.locations), ElementsAre("App Container Cache: com.example.editor",
                                                    "Group Container Cache: group.com.example"));
  EXPECT_EQ(found.locations[0].appCacheContext->possibleBundleIdentifier, "com.example.editor");
  EXPECT_EQ(found.locations[1].appCacheContext->containerKind, AppCacheContainerKind::groupContainer);
  EXPECT_THAT(found.skippedItems, IsEmpty());
  EXPECT_EQ(found.readParentCount, 2);
}

TEST(AppContainerCacheResolution, TellsWhatIsClosedFromWhatIsNotThere) {
  const TestHome home;
  const auto none = StorageProfiles::appContainerCacheResolution(home.path());
  EXPECT_EQ(none.readParentCount + none.unreadableParentCount, 0);
  EXPECT_FALSE(none.isFullyBlocked());
  EXPECT_FALSE(none.couldNotLook(ScanReport()));

  const Path closed = home.makeFolder("Library/Containers/com.example.closed/Data");
  const Path groups = home.makeFolder("Library/Group Containers");
  fs::permissions(home.path().bytes(), fs::perms(0755));
  for (const Path& each : {closed, groups}) fs::permissions(each.bytes(), fs::perms(0));
  const auto check = [&] {
    ASSERT_TRUE(geteuid() != 0 || seteuid(65534) == 0) << "nothing is closed to root";
    const auto found = StorageProfiles::appContainerCacheResolution(home.path());
    EXPECT_THAT(found.skippedItems, ElementsAre(testing::Field(&SkippedItem::url, closed),
                                                testing::Field(&SkippedItem::url, groups)));
    EXPECT_EQ(found.readParentCount, 1);
    EXPECT_EQ(found.unreadableParentCount, 1);
    EXPECT_TRUE(found.isFullyBlocked());
    EXPECT_TRUE(found.couldNotLook(ScanReport()));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST(AppContainerCacheResolution, KnowsFromTheReportWhetherAnyWasSeen) {
  const Path containers("/h/Library/Containers"),
      cache = containers / "com.example.editor/Data/Library/Caches";
  AppContainerCacheResolution found = {.locations = {ScanLocation::make({.rootURL = cache})}};
  const ScanReport nothing,
      seen = {.scannedRoots = {containers}},
      offered = {.candidates = {CleanupCandidate::make({.url = cache / "x"})}},
      closed = {.skippedItems = {{cache / "x", "Permission denied"}}},
      young = {.skippedItems = {SkippedItem::make(cache / "x", StorageScannerSkipReason::recentlyModified)}},
      elsewhere = {.skippedItems = {{containers / "x", "Permission denied"}}};
  EXPECT_TRUE(found.overlapsScannedRoots(seen));
  EXPECT_TRUE(found.overlapsScannedRoots(offered));
  EXPECT_FALSE(found.overlapsScannedRoots(closed));
  EXPECT_TRUE(found.couldNotLook(closed));
  for (const ScanReport* each : {&nothing, &seen, &offered, &young, &elsewhere})
    EXPECT_FALSE(found.couldNotLook(*each));
  found.skippedItems = {{containers / "y", "Could not enumerate folder"}};
  EXPECT_TRUE(found.couldNotLook(nothing));
  EXPECT_FALSE(found.couldNotLook(seen));
}
