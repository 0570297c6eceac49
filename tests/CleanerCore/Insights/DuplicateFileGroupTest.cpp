#include <gtest/gtest.h>

#include "CleanerCore/Insights/DuplicateFileGroup.h"
#include "CleanerCore/Insights/LocationRanks.h"
#include "testsupport/TestFolder.h"

using enum DuplicateKeeperRecommendationReason;
using enum CopyThreat;
using Reasons = std::vector<DuplicateKeeperRecommendationReason>;

namespace {

FileInsight file(const char* path, std::optional<double> modified = 0, std::uint64_t number = 0,
                 std::int64_t size = 0, std::optional<std::int64_t> linkCount = {}) {
  return FileInsight::make(
      {.url = Path(path),
       .sizeBytes = size,
       .lastModified = modified ? std::optional(Date{*modified}) : std::nullopt,
       .resourceIdentity = FileResourceIdentity{.systemFileNumber = number, .systemNumber = 7},
       .linkCount = linkCount,
       .kind = FileInsightKind::duplicate});
}

FileInsight created(const char* path, double created) {
  FileInsight made = file(path);
  made.resourceIdentity->creationDate = Date{created};
  return made;
}

FileInsight threatened(CopyThreat threat, FileInsight file) {
  file.threat = threat;
  return file;
}

}  // namespace

TEST(DuplicateFileGroup, KeepsTheCopyThatPeopleLookFor) {
  struct {
    std::vector<FileInsight> files;
    const char* keeper;
    Reasons reasons;
  } const cases[] = {
      {{file("/h/Downloads/a", 5), file("/h/Documents/a", 6)}, "/h/Documents/a", {preferredLocation}},
      {{file("/h/Desktop/x", 6), file("/h/Projects/x", 5)}, "/h/Projects/x", {olderModificationDate}},
      {{file("/h/b"), file("/h/a")}, "/h/a", {deterministicPathTieBreak}},
      {{file("/h/a", {}), file("/h/b")}, "/h/b", {olderModificationDate}},
      {{file("/h/b", {}), file("/h/a", {})}, "/h/a", {deterministicPathTieBreak}},
      {{file("/h/Downloads/a"), file("/h/Documents/b", 2), file("/h/Documents/a", 1)},
       "/h/Documents/a",
       {preferredLocation, olderModificationDate}},
      {{file("/h/Library/Mobile Documents/a"), file("/h/documents/a")},
       "/h/documents/a",
       {preferredLocation}},
      {{file("/h/x"), file("/h/Desktop/Music/x")}, "/h/Desktop/Music/x", {preferredLocation}},
      {{file("/h/Desktop/a", 6.5), file("/h/Desktop/b", 6)}, "/h/Desktop/a", {deterministicPathTieBreak}},
      {{created("/h/Rome copy.mov", 2), created("/h/Rome.mov", 1)}, "/h/Rome.mov", {olderModificationDate}},
      {{created("/h/Rome copy.mov", 1), created("/h/Rome.mov", 2)}, "/h/Rome.mov", {originalName}},
      {{created("/h/a (copy 1).tar.gz", 1), created("/h/Kopie von a.tar.gz", 2), created("/h/a.tar.gz", 3)},
       "/h/a.tar.gz",
       {originalName}},
      {{created("/h/Raw (copy)/1.raw", 1), created("/h/Raw/1.raw", 2)}, "/h/Raw/1.raw", {originalName}},
      {{created("/h/Raw/1.raw", 1), created("/h/R/2.raw", 2)}, "/h/Raw/1.raw", {olderModificationDate}},
      {{file("/h/Rome 2.mov", 1), file("/h/Rome.mov", 9)}, "/h/Rome 2.mov", {olderModificationDate}},
      {{file("/h/Documents/Old laptop/Pictures/1.raw"), file("/h/Pictures/1.raw"),
        file("/h/Downloads/1.raw")},
       "/h/Pictures/1.raw",
       {preferredLocation, originalName}},
      {{file("/h/Desktop/Pics/x"), file("/h/Desktop/Pictures/x")},
       "/h/Desktop/Pictures/x",
       {preferredLocation}},
      {{file("/h/Documents/Backup/a/x"), file("/h/Documents/a/x")}, "/h/Documents/a/x", {originalName}},
      {{file("/h/Documents/NAS/2026-12-30/x"), file("/h/Documents/NAS/2026-12-31/x"),
        file("/h/Videos/Rome/x")},
       "/h/Videos/Rome/x",
       {originalName}},
      {{file("/h/Documents/Rome/x", 1), file("/h/Videos/Rome/x", 9)},
       "/h/Documents/Rome/x",
       {preferredLocation}},
      {{threatened(nextBackup, created("/h/Documents/Backup/1/x", 1)),
        threatened(nextBackup, created("/h/Documents/Backup/2/x", 2))},
       "/h/Documents/Backup/2/x",
       {preferredLocation}},
      {{threatened(nextBackup, file("/h/Documents/Backup/1/x")),
        threatened(otherDevices, file("/h/Videos/Phone/x"))},
       "/h/Videos/Phone/x",
       {preferredLocation}},
      {{threatened(otherDevices, file("/h/Documents/Cloud/x")),
        threatened(otherDevices, file("/h/Videos/Phone/x"))},
       "/h/Documents/Cloud/x",
       {preferredLocation}},
      {{file("/h/Documents/Old/Downloads/x"), file("/h/Downloads/x")},
       "/h/Documents/Old/Downloads/x",
       {preferredLocation}},
  };
  for (const auto& each : cases) {
    const auto group = DuplicateFileGroup::make({.id = "x", .files = each.files});
    const auto recommendation = group.keeperRecommendation();
    ASSERT_TRUE(recommendation);
    EXPECT_EQ(recommendation->keeperPath, each.keeper);
    EXPECT_EQ(recommendation->reasons, each.reasons) << each.keeper;
    EXPECT_EQ(recommendation->duplicateCount, std::ssize(each.files));
  }
}

TEST(LocationRanks, KnowWhatTheDesktopCallsItsFolders) {
  const TestFolder home;
  home.write(".config/user-dirs.dirs",
             "XDG_DOWNLOAD_DIR=\"$HOME/Ladungen\"\nXDG_DOCUMENTS_DIR=\"$HOME/Texte\"");
  const LocationRanks ranks{HostFolders(home.path())};
  EXPECT_EQ(ranks.of(home / "Texte/a"), 0);
  EXPECT_EQ(ranks.of(home / "Ladungen/a"), 3);
  EXPECT_EQ(ranks.of(home / "Ladungen/Phone/Pictures/a"), 3);
  EXPECT_EQ(ranks.of(Path("/disk/Documents/a")), 0);
}

TEST(DuplicateFileGroup, NeverOffersTheOnlyCopyUnderItsOtherName) {
  const auto linked = DuplicateFileGroup::make({.files = {file("/h/Downloads/a", 0, 9), file("/h/a", 0, 9)}});
  EXPECT_FALSE(linked.hasDuplicates());
  EXPECT_EQ(linked.keeper()->url, Path("/h/a"));
  EXPECT_EQ(linked.keeperRecommendation(), std::nullopt);
  EXPECT_TRUE(linked.extraFiles().empty());

  // The same number on another disk is another file.
  FileInsight elsewhere = file("/disk/a", 0, 9);
  elsewhere.resourceIdentity->systemNumber = 8;
  EXPECT_TRUE(DuplicateFileGroup::make({.files = {file("/h/a", 0, 9), elsewhere}}).hasDuplicates());
  // And where there is no number, nothing says that they are one.
  EXPECT_TRUE(DuplicateFileGroup::make({.files = {file("/h/a"), file("/h/b")}}).hasDuplicates());
}

TEST(DuplicateFileGroup, CountsOnlyWhatRemovingCopiesFrees) {
  const auto group = DuplicateFileGroup::make({.sizeBytes = -1,
                                               .files = {file("/a", 0, 0, 5, 4), file("/b", 0, 0, 10, 1),
                                                         file("/c", 0, 0, 20), file("/d", 0, 0, 40, 3)}});
  EXPECT_EQ(group.sizeBytes, 0);
  EXPECT_EQ(group.reclaimableExtraBytes(), 30);
  EXPECT_EQ(group.hardLinkedExtraBytes(), 40);
  EXPECT_TRUE(group.hasHardLinkedExtras());
  EXPECT_EQ(DuplicateFileGroup().keeper(), nullptr);
}
