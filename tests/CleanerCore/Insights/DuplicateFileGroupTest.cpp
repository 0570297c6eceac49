#include <gtest/gtest.h>

#include "CleanerCore/Insights/CopyNames.h"
#include "CleanerCore/Insights/DuplicateFileGroup.h"
#include "CleanerCore/Insights/LocationRanks.h"
#include "testsupport/TestFolder.h"

using enum DuplicateKeeperRecommendationReason;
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

FileInsight onPhone(const char* path) {
  FileInsight synced = file(path);
  synced.mayVanish = true;
  return synced;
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
      {{file("/h/Rome copy.mov", 1), file("/h/Rome.mov", 2)}, "/h/Rome.mov", {originalName}},
      {{file("/h/a (copy 1).tar.gz"), file("/h/Kopie von a.tar.gz"), file("/h/a.tar.gz")},
       "/h/a.tar.gz",
       {originalName}},
      {{file("/h/Raw (copy)/1.raw"), file("/h/Raw/1.raw")}, "/h/Raw/1.raw", {originalName}},
      {{onPhone("/h/Pictures/Phone/1.mov"), file("/h/Videos/Rome.mov")},
       "/h/Videos/Rome.mov",
       {preferredLocation}},
      {{onPhone("/h/Pictures/Phone/1.mov"), file("/h/Pictures/Phone 2025/1.mov")},
       "/h/Pictures/Phone 2025/1.mov",
       {preferredLocation}},
      {{onPhone("/h/Pictures/Phone/1.mov"), file("/h/Documents/Backup/Pictures/Phone/1.mov")},
       "/h/Pictures/Phone/1.mov",
       {originalName}},
      {{file("/h/Documents/Backup/1/a.mov", 0, 0, 0, 2), file("/h/Desktop/b.mov")},
       "/h/Desktop/b.mov",
       {preferredLocation}},
      {{file("/h/Documents/Old laptop/Pictures/1.raw"), file("/h/Pictures/1.raw"),
        file("/h/Downloads/1.raw")},
       "/h/Pictures/1.raw",
       {preferredLocation, originalName}},
      {{file("/h/Documents/Old laptop/Documents/Zoo.mov"), file("/h/Documents/Zoo.mov")},
       "/h/Documents/Zoo.mov",
       {originalName}},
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

TEST(DuplicateFileGroup, HasAClearOriginalWhereNobodyNeedsTheCopies) {
  struct {
    std::vector<const char*> files;
    bool isClear;
  } const cases[] = {
      {{"Videos/Rome.mov"}, false},
      {{"Videos/Rome.mov", "Downloads/Rome.mov", "Videos/Rome (copy).mov", "Videos/Rome（复件）.mov"}, true},
      {{"Downloads/a.zip", "Downloads/a(1).zip"}, true},
      {{"Documents/Old files/a.zip", "Downloads/a.zip", "Downloads/a(1).zip"}, true},
      {{"Documents/a.zip", "Downloads/a(1).zip"}, false},
      {{"Documents/NAS/30/1.mov", "Documents/NAS/31/1.mov", "Downloads/1.mov"}, false},
      {{"Documents/NAS/Downloads/1.mov", "Downloads/1.mov"}, false},
      {{"Documents/Backup/1.mov", "Documents/Backup/1 (copy).mov"}, false},
      {{"Documents/Handy-Sicherung/1.mov", "Downloads/1.mov"}, false},
      {{"Documents/Versicherung/1.mov", "Downloads/1.mov"}, true},
      {{"Documents/Old laptop/Videos/1.mov", "Downloads/1.mov"}, false},
      {{"Desktop/For Ann/Videos/1.mov", "Downloads/1.mov"}, false},
      {{"Videos/Film/1.mov", "Downloads/Film/1.mov"}, false},
      {{"Pictures/Trip/1.raw", "Pictures/Trip (copy)/1.raw"}, false},
      {{"Music/Track 1.wav", "Music/Track 10.wav"}, false},
      {{"Videos/Heat.mkv", "Videos/Heat (1995).mkv"}, false},
  };
  for (const auto& each : cases) {
    DuplicateFileGroup group;
    for (const char* name : each.files) group.files.push_back(file((HostFolders().home() / name).c_str()));
    group = DuplicateFileGroup::make(std::move(group));
    EXPECT_EQ(group.hasClearOriginal(), each.isClear) << each.files.back();
    group.files.front().linkCount = 2;
    EXPECT_FALSE(group.hasClearOriginal()) << "it's in backups of several days";
  }
}

TEST(DuplicateFileGroup, KnowsWhatFileManagersAndBrowsersCallACopy) {
  struct {
    const char* original;
    std::vector<const char*> copies, others;
  } const cases[] = {
      {"Rome.mov",
       {"Rome (1).mov", "Rome(12).mov", "Rome copy.mov", "Rome copy 2.mov", "Rome (another copy).mov",
        "Rome (3rd copy).mov", "Rome (copy 1).mov", "Rome - Copy.mov", "Rome - Kopie (3).mov",
        "Rome Kopie.mov", "Rome (2. Kopie).mov", "Rome (3e copie).mov", "Rome (3.ª copia).mov",
        "Rome (Copiar 2).mov", "Rome - コピー.mov", "Rome (3 番目のコピー).mov", "Rome (또 다른 사본).mov",
        "Rome（第 3 个复件）.mov", "Rome（副本 2）.mov"},
       {"Rome (1995).mov", "Rome (1080).mov", "Rome (100).mov", "Rome (05).mov", "Rome (50%).mov",
        "Rome (before print).mov", "Rome (print copy).mov", "Rome 2.mov", "Romecopy.mov", "Rome (copy",
        "Rome ().mov", "Rome (1) Ann.mov", "Rome (1).mp4", "(1) Rome.mov"}},
      {"Heat (1995).mkv", {"Heat (1995) (1).mkv", "Heat (1995)(1).mkv"}, {"Heat.mkv", "Heat (1) (1995).mkv"}},
      {"a (1).tar.gz", {"a (1) (1).tar.gz", "a (1) (copy).tar.gz"}, {"a (2).tar.gz", "a (11).tar.gz"}},
      {"Rome", {"Rome (1)"}, {"Rome 1", "Rome.mov"}},
  };
  for (const auto& each : cases) {
    for (const char* copy : each.copies) EXPECT_TRUE(isNameOfCopy(copy, each.original)) << copy;
    for (const char* other : each.others) EXPECT_FALSE(isNameOfCopy(other, each.original)) << other;
  }
}

TEST(LocationRanks, KnowWhatTheDesktopCallsItsFolders) {
  const TestFolder home;
  home.write(".config/user-dirs.dirs",
             "XDG_DOWNLOAD_DIR=\"$HOME/Ladungen\"\nXDG_DOCUMENTS_DIR=\"$HOME/Texte\"");
  const LocationRanks ranks{HostFolders(home.path())};
  EXPECT_EQ(ranks.of(home / "Texte/a"), LocationRanks::amongDocuments);
  EXPECT_EQ(ranks.of(home / "Ladungen/a"), LocationRanks::inDownloads);
  EXPECT_EQ(ranks.of(home / "Ladungen/Phone/Pictures/a"), LocationRanks::inDownloads);
  EXPECT_EQ(ranks.of(Path("/disk/Documents/a")), LocationRanks::amongDocuments);
}

TEST(LocationRanks, CountNothingAsPutAwayThatStillLiesAmongDownloads) {
  const TestFolder home;
  home.write(".config/user-dirs.dirs", "XDG_DOWNLOAD_DIR=\"$HOME/Documents\"");
  const LocationRanks ranks{HostFolders(home.path())};
  EXPECT_TRUE(ranks.isPutAway(home / "Documents/1.mov", home / "Videos/1.mov"));
  EXPECT_FALSE(ranks.isPutAway(home / "Documents/1.mov", home / "Documents/1.mov"));
  EXPECT_FALSE(ranks.isPutAway(home / "Documents/1.mov", home / "Documents/Film/1.mov"));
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
  const auto group = DuplicateFileGroup::make(
      {.sizeBytes = -1,
       .files = {file("/a", 0, 0, 5, 4), file("/Downloads/b", 0, 0, 10, 1), file("/Downloads/c", 0, 0, 20),
                 file("/Downloads/d", 0, 0, 40, 3)}});
  EXPECT_EQ(group.sizeBytes, 0);
  EXPECT_EQ(group.reclaimableExtraBytes(), 30);
  EXPECT_EQ(group.hardLinkedExtraBytes(), 40);
  EXPECT_TRUE(group.hasHardLinkedExtras());
  EXPECT_EQ(DuplicateFileGroup().keeper(), nullptr);
}
