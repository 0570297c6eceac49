#include <filesystem>
#include <gmock/gmock.h>
#include <sys/stat.h>
#include <unistd.h>

#include "CleanerCore/Scan/DeviceBackupDescription.h"
#include "CleanerCore/Scan/DeviceFileFolderRelation.h"
#include "CleanerCore/Scan/DeviceFileResolution.h"
#include "CleanerCore/Scan/DeviceFileRootMatch.h"
#include "propertylist/PropertyList.h"
#include "testsupport/Fork.h"
#include "testsupport/TestHome.h"

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

TEST(DeviceFileResolution, FindsWhatIsThereAndReportsWhatIsClosed) {
  const TestHome home;
  EXPECT_EQ(DeviceFileResolution::resolve(home.path()), DeviceFileResolution());

  home.makeFolder("Library/Application Support/MobileSync/Backup");
  const Path closed = home.makeFolder("Library/iTunes/iPhone Software Updates");
  home.write("Library/iTunes/iPad Software Updates");
  fs::create_directory_symlink(closed.bytes(), (home / "Library/iTunes/iPod Software Updates").bytes());
  fs::permissions(home.path().bytes(), fs::perms(0755));
  for (const char* folder : {"Library/Application Support", "Library/Application Support/MobileSync",
                             "Library/Application Support/MobileSync/Backup"})
    fs::permissions((home / folder).bytes(), fs::perms(0755));
  fs::permissions(closed.bytes(), fs::perms(0));
  const auto check = [&] {
    ASSERT_TRUE(geteuid() != 0 || seteuid(65534) == 0) << "nothing is closed to root";
    const auto found = DeviceFileResolution::resolve(home.path());
    ASSERT_THAT(found.locations, SizeIs(1));
    EXPECT_EQ(found.locations[0].displayName, "Device Backups");
    EXPECT_EQ(found.locations[0].maximumInventoryItems, 2'000'000);
    EXPECT_THAT(found.locations[0].excludedChildNames, ElementsAre(".ds_store"));
    EXPECT_THAT(found.skippedItems,
                ElementsAre(SkippedItem{closed, "Could not enumerate folder", ItemCause::noAccess}));
  };
  EXPECT_TRUE(Fork(check).succeeded());

  fs::permissions(closed.bytes(), fs::perms(0755));
  const auto updates = DeviceFileResolution::resolve(home.path()).locations.at(1);
  EXPECT_EQ(updates.displayName, "iPhone Software Updates");
  EXPECT_THAT(updates.includedChildPathExtensions, ElementsAre("ipsw"));

  fs::rename((home / "Library").bytes(), (home / "real").bytes());
  fs::create_directory_symlink("real", (home / "Library").bytes());
  EXPECT_EQ(DeviceFileResolution::resolve(home.path()), DeviceFileResolution());
}

TEST(DeviceFileRootMatch, KnowsDeviceFilesOnAnyDisk) {
  using enum CleanupCategory;
  const Path backups("/disk/Ann/LIBRARY/Application Support/MobileSync/Backup");
  EXPECT_EQ(DeviceFileRootMatch::match(backups), (DeviceFileRootMatch{deviceBackups, true}));
  EXPECT_EQ(DeviceFileRootMatch::match(backups / "1/Info.plist"),
            (DeviceFileRootMatch{deviceBackups, false}));
  EXPECT_EQ(DeviceFileRootMatch::match(Path("/h/Library/./iTunes/iPad Software Updates/x.ipsw")),
            (DeviceFileRootMatch{deviceSoftwareUpdates, false}));
  EXPECT_EQ(DeviceFileRootMatch::rootURL(backups / "1/Library/iTunes/iPad Software Updates/2"), backups);
  for (const char* other :
       {"/", "/h/Documents", "/h/Library/iTunes", "/h/My Library/iTunes/iPad Software Updates",
        "/h/Library/iTunes/iPad Software Updates 2"}) {
    EXPECT_FALSE(DeviceFileRootMatch::isInsideDeviceFileRoot(Path(other))) << other;
    EXPECT_EQ(DeviceFileRootMatch::rootURL(Path(other)), std::nullopt) << other;
  }
  EXPECT_TRUE(DeviceFileRootMatch::isDeviceFileCandidate({.url = Path("/x"), .category = deviceBackups}));
  EXPECT_TRUE(DeviceFileRootMatch::isDeviceFileCandidate({.url = backups / "1", .category = customFolder}));
  EXPECT_FALSE(DeviceFileRootMatch::isDeviceFileCandidate({.url = Path("/x"), .category = customFolder}));
}

TEST(DeviceFileFolderRelation, KeepsPickedFoldersOutOfDeviceFiles) {
  using Relation = DeviceFileFolderRelation;
  for (const char* folder :
       {"/h/Library/iTunes", "/h/Library/Application Support/MobileSync",
        "/h/library/itunes/iPod software updates", "/h/Library/Application Support/MobileSync/Backup/1"})
    EXPECT_EQ(Relation::classify(Path(folder)), Relation{Relation::holdsDeviceFiles}) << folder;
  EXPECT_EQ(Relation::classify(Path("/h/Library/")),
            (Relation{Relation::broaderAncestor, {"application support", "itunes"}}));
  EXPECT_EQ(Relation::classify(Path("/h/Library/Application Support")),
            (Relation{Relation::broaderAncestor, {"mobilesync"}}));
  for (const char* folder : {"/", "/h", "/h/Documents", "/h/My Library", "/h/Application Support"})
    EXPECT_EQ(Relation::classify(Path(folder)), Relation()) << folder;
}

TEST(DeviceBackupDescription, TakesOnlyWhatIsFitToShow) {
  const TestFolder folder;
  const auto read = [&](std::string_view content) {
    folder.write("Info.plist", "<plist version=\"1.0\">" + std::string(content) + "</plist>");
    return DeviceBackupDescription::read(folder.path());
  };
  EXPECT_EQ(read("<dict><key>Device Name</key><string> Ann&#8207;'s\n phone </string><key>Product Name</key>"
                 "<integer>7</integer><key>Last Backup Date</key><date>2001-01-02T00:00:00Z</date></dict>"),
            (DeviceBackupDescription{.deviceName = "Ann's phone", .lastBackupDate = Date{86'400}}));
  EXPECT_EQ(read("<dict/>"), DeviceBackupDescription());
  EXPECT_EQ(read("<array/>"), std::nullopt);
  EXPECT_EQ(read("<dict>"), std::nullopt);

  const auto shown = [](const std::string& text) {
    const PropertyList value(text);
    return DeviceBackupDescription::displayText(&value);
  };
  std::string accented;
  for (int count = 0; count < 80; ++count) accented += "e\u0301";
  EXPECT_EQ(shown(accented), accented);
  EXPECT_EQ(shown(std::string(81, 'x')), std::string(79, 'x') + "…");
  EXPECT_EQ(shown("\t\n \u200d"), std::nullopt);
}

TEST(DeviceBackupDescription, WaitsForNoPipeAndFollowsNoLink) {
  const TestFolder folder;
  const Path backup = folder.makeFolder("backup"), info = backup / "Info.plist";
  ASSERT_EQ(mkfifo(info.c_str(), 0600), 0);
  EXPECT_EQ(DeviceBackupDescription::read(backup), std::nullopt);
  ASSERT_EQ(unlink(info.c_str()), 0);

  const Path real = folder.write("real/Info.plist", "<plist version=\"1.0\"><dict/></plist>");
  ASSERT_EQ(symlink(real.c_str(), info.c_str()), 0);
  EXPECT_EQ(DeviceBackupDescription::read(backup), std::nullopt);
  fs::create_directory_symlink("real", (folder / "linked").bytes());
  EXPECT_EQ(DeviceBackupDescription::read(folder / "linked"), std::nullopt);

  const auto size = fs::file_size(real.bytes());
  EXPECT_TRUE(DeviceBackupDescription::read(folder / "real", size));
  EXPECT_EQ(DeviceBackupDescription::read(folder / "real", size - 1), std::nullopt);
}
