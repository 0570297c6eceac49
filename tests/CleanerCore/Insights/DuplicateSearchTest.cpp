#include <atomic>
#include <filesystem>
#include <gmock/gmock.h>
#include <random>
#include <ranges>
#include <sys/mount.h>
#include <thread>

#include "CleanerCore/Insights/DuplicateSearch.h"
#include "CleanerCore/Insights/MacStorageInsightScanner.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "foundation/Task.h"
#include "testsupport/Fork.h"
#include "testsupport/PrivateMounts.h"
#include "testsupport/TestHome.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using testing::SizeIs;
using testing::StartsWith;
using testing::UnorderedElementsAre;
using testing::UnorderedElementsAreArray;

namespace {

using Names = std::vector<std::string>;

class DuplicateSearchTest : public testing::Test {
 protected:
  MacStorageInsightReport scan() const { return MacStorageInsightScanner(home_.path(), limits_).scan(); }

  Names names(const DuplicateFileGroup& group) const {
    Names names;
    for (const FileInsight& file : group.files) names.emplace_back(*home_.path().relativeName(file.url));
    return names;
  }
  std::vector<Names> groups(const MacStorageInsightReport& report) const {
    std::vector<Names> groups;
    for (const DuplicateFileGroup& group : report.duplicateGroups) groups.push_back(names(group));
    return groups;
  }
  std::vector<std::string> reasons(const MacStorageInsightReport& report) const {
    std::vector<std::string> reasons;
    for (const SkippedItem& item : report.skippedItems) reasons.push_back(item.reason);
    return reasons;
  }
  void link(const char* file, const char* name) const {
    std::filesystem::create_hard_link((home_ / file).bytes(), (home_ / name).bytes());
  }

  const TestHome home_;
  MacStorageInsightScanner::Configuration limits_ = {.minimumDuplicateFileBytes = 3,
                                                     .minimumReviewFileAge = 0};
};

}  // namespace

TEST_F(DuplicateSearchTest, FindsFilesWithTheSameContentOnly) {
  const std::string large(300'000, 'x');
  std::string alike = large;  // Where no sample is taken.
  alike[100'000] = 'y';
  home_.write("Documents/large", large);
  home_.write("Downloads/copy of large", large);
  home_.write("Downloads/alike", alike);
  home_.write("Documents/a", "abc");
  home_.write("Documents/b", "abd");
  home_.write("Documents/longer", "abcd");
  home_.write("Documents/short", "ab");
  home_.write("Documents/short too", "ab");
  home_.write("Music/c", "abc");

  const auto report = scan();
  EXPECT_THAT(groups(report), ElementsAre(ElementsAre("Documents/large", "Downloads/copy of large"),
                                          ElementsAre("Documents/a", "Music/c")));
  const DuplicateFileGroup& small = report.duplicateGroups[1];
  // In a container, where files lie on no disk, more follows.
  EXPECT_THAT(small.id, StartsWith("ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad"));
  EXPECT_EQ(small.sizeBytes, 3);
  EXPECT_EQ(small.files[0].detail, "Duplicate set · 2 copies");
  EXPECT_EQ(small.files[0].resourceIdentity, FileResourceIdentity::of(home_ / "Documents/a"));
  EXPECT_THAT(report.skippedItems, IsEmpty());
}

TEST_F(DuplicateSearchTest, NeverTakesTwoNamesOfOneFileForCopies) {
  home_.write("Documents/a", "alone");
  link("Documents/a", "Documents/b");
  home_.write("Documents/c", "copied");
  link("Documents/c", "Documents/d");
  home_.write("Downloads/c", "copied");
  limits_.maximumDuplicateHashFiles = 3;
  const auto report = scan();
  EXPECT_THAT(groups(report), ElementsAre(ElementsAre("Documents/c", "Downloads/c")));
  EXPECT_EQ(report.duplicateGroups[0].files[1].detail, "Duplicate set · 2 copies");
  EXPECT_THAT(report.skippedItems, IsEmpty()) << "the file with two names need not be read whole";
}

TEST_F(DuplicateSearchTest, KeepsDocumentsThatSeveralComputersHave) {
  home_.write("Documents/.stfolder/mark", "");
  home_.write("Documents/Phone/.stfolder/mark", "");
  const std::vector<Names> expected = {{"Documents/plan", "Desktop/plan", "Downloads/plan"},
                                       {"Desktop/trip", "Documents/Phone/trip"}};
  for (const Names& names : expected)
    for (const std::string& name : names | std::views::reverse) home_.write(name, names.front());
  EXPECT_THAT(groups(scan()), UnorderedElementsAreArray(expected));
}

TEST_F(DuplicateSearchTest, TellsDisksApartButNotTwoViewsOfOne) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const auto check = [&] {
    startPrivateMounts();
    home_.write("Documents/seen twice", "seen twice");
    const Path view = home_.makeFolder("Downloads");
    ASSERT_EQ(mount((home_ / "Documents").c_str(), view.c_str(), nullptr, MS_BIND, nullptr), 0);
    // In the order that their paths have, too: they may well be written at the same time.
    for (const char* disk : {"Music", "Videos"}) {
      ASSERT_EQ(mount("none", home_.makeFolder(disk).c_str(), "tmpfs", 0, nullptr), 0);
      home_.write(disk + std::string("/copy"), "copied");
    }
    const auto report = scan();
    ASSERT_THAT(groups(report), ElementsAre(ElementsAre("Music/copy", "Videos/copy")));
    const auto& files = report.duplicateGroups[0].files;
    EXPECT_EQ(files[0].resourceIdentity->systemFileNumber, files[1].resourceIdentity->systemFileNumber)
        << "the test needs files of one number";
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_F(DuplicateSearchTest, ComparesWhatOthersShowWithItsLikeOnly) {
  if (!canMountPrivately()) GTEST_SKIP() << "tests may not mount here";
  const auto check = [&] {
    startPrivateMounts();
    home_.write("Documents/film", "film");
    const std::string options = "lowerdir=" + (home_ / "Documents").bytes()
                                + ",upperdir=" + home_.makeFolder("upper").bytes()
                                + ",workdir=" + home_.makeFolder("work").bytes();
    const Path view = home_.makeFolder("Videos");
    if (mount("overlay", view.c_str(), "overlay", 0, options.c_str()) != 0) return;  // Not everywhere.
    EXPECT_THAT(groups(scan()), IsEmpty());
    home_.write("Videos/real copy", "film");
    EXPECT_THAT(groups(scan()), ElementsAre(UnorderedElementsAre("Videos/film", "Videos/real copy")));
  };
  EXPECT_TRUE(Fork(check).succeeded());
}

TEST_F(DuplicateSearchTest, PassesOverWhatIsTooMuchAndGoesOn) {
  constexpr std::int64_t mebibyte = 1024 * 1024;
  home_.write("Documents/a", std::string(mebibyte + 1, 'x'));
  home_.write("Documents/b", std::string(mebibyte + 1, 'x'));
  home_.write("Documents/c", "small");
  home_.write("Documents/d", "small");
  home_.write("Documents/e", "abc");
  home_.write("Documents/f", "abc");
  const std::vector<Names> large = {{"Documents/a", "Documents/b"}}, none = {},
                           small = {{"Documents/c", "Documents/d"}, {"Documents/e", "Documents/f"}};
  const std::string hashReason = "Duplicate hash budget exceeded";
  const std::string fingerprintReason = "Duplicate fingerprint budget exceeded";

  using Limits = MacStorageInsightScanner::Configuration;
  struct {
    std::int64_t Limits::* limit;
    std::int64_t value;
    std::vector<Names> groups;
    Names reasons;
  } const cases[] = {
      {&Limits::maximumDuplicateFullHashBytesPerFile, mebibyte, small, Names(2, hashReason)},
      {&Limits::maximumDuplicateHashBytes, 2 * mebibyte + 1, small, Names(2, hashReason)},
      {&Limits::maximumDuplicateHashBytes, 2 * mebibyte + 2, large, Names(4, hashReason)},
      {&Limits::maximumDuplicateHashFiles, 1, none, Names(6, hashReason)},
      {&Limits::maximumDuplicateHashFiles, 3, large, Names(4, hashReason)},
      {&Limits::maximumDuplicateFingerprintFiles, 1, none, {fingerprintReason}},
      {&Limits::maximumDuplicateFingerprintFiles, 3, large, {fingerprintReason}},
      // Two samples of each large file, and the first small one whole.
      {&Limits::maximumDuplicateFingerprintBytes, 4 * 65'536 + 5, large, {fingerprintReason}},
      {&Limits::maximumDuplicateFingerprintBytes, 4 * 65'536 - 1, none, {fingerprintReason}},
  };
  for (const auto& each : cases) {
    limits_ = {.minimumDuplicateFileBytes = 3, .minimumReviewFileAge = 0};
    limits_.*each.limit = each.value;
    const auto report = scan();
    EXPECT_EQ(groups(report), each.groups) << each.value;
    EXPECT_EQ(reasons(report), each.reasons) << each.value;
    EXPECT_TRUE(report.isTruncated) << each.value;
  }
}

TEST_F(DuplicateSearchTest, ExaminesOnlySoManyFilesOfOneSize) {
  limits_.maximumResultCount = 20;
  for (char name = 'a'; name < 'a' + 21; ++name) home_.write(std::string("Documents/") + name, "same");
  home_.write("Documents/y", "abc");
  home_.write("Documents/z", "abc");
  const auto report = scan();
  ASSERT_THAT(report.duplicateGroups, SizeIs(1));
  EXPECT_THAT(report.duplicateGroups[0].files, SizeIs(20));
  EXPECT_TRUE(report.isTruncated);
}

TEST_F(DuplicateSearchTest, SaysThatThereAreMoreGroupsThanItLists) {
  limits_.maximumResultCount = 20;
  const auto writePair = [&](int size) {
    for (const char* folder : {"Documents/a/", "Documents/b/"})
      home_.write(folder + std::to_string(size), std::string(static_cast<size_t>(size), 'x'));
  };
  for (int size = 10; size < 30; ++size) writePair(size);
  EXPECT_THAT(scan().listsTrimmedAtResultLimit, IsEmpty());
  writePair(30);
  const auto report = scan();
  EXPECT_THAT(report.duplicateGroups, SizeIs(20));
  EXPECT_THAT(report.listsTrimmedAtResultLimit, ElementsAre(MacInsightResultList::duplicateGroups));
}

/// Whoever cleans a copy up compares its identity first. So a file whose identity still holds must have the
/// content of its group, whatever went on during the scan.
TEST_F(DuplicateSearchTest, NeverVouchesForContentThatHasChanged) {
  constexpr int files = 60;
  const auto write = [&](unsigned file, unsigned content) {
    const size_t size = file % 3 == 0 ? 1000 : 100'000;
    home_.write("Documents/" + std::to_string(file), std::string(size, static_cast<char>('a' + content)));
  };
  for (unsigned file = 0; file < files; ++file) write(file, file % 2);
  std::atomic<bool> isOver = false;
  std::thread writer([&] {
    std::minstd_rand random(1);
    while (!isOver) write(random() % files, random() % 3);
  });
  std::vector<MacStorageInsightReport> reports;
  for (int round = 0; round < 30; ++round) reports.push_back(scan());
  isOver = true;
  writer.join();
  reports.push_back(scan());
  EXPECT_THAT(reports.back().duplicateGroups, testing::Not(IsEmpty()));
  for (const auto& report : reports)
    for (const DuplicateFileGroup& group : report.duplicateGroups) {
      std::set<std::string> contents;
      for (const FileInsight& file : group.files)
        if (file.resourceIdentity == FileResourceIdentity::of(file.url)) contents.insert(contentOf(file.url));
      EXPECT_LE(contents.size(), 1U);
    }
}

TEST_F(DuplicateSearchTest, NamesTheFolderForWhichThereWasNoTime) {
  std::vector<std::shared_ptr<const FileRecord>> files;
  for (const char* name : {"Documents/a/file", "Documents/b/file", "Documents/b/copy"}) {
    const Path file = home_.write(name, "same");
    files.push_back(std::make_shared<const FileRecord>(file, FileStatus::of(file).value()));
  }
  const SearchWatch isOver(1e-9, {});
  const DuplicateSearchResult result = findDuplicates(files, {}, limits_, isOver);
  EXPECT_THAT(result.groups, IsEmpty());
  EXPECT_TRUE(result.isTruncated);
  EXPECT_THAT(result.skippedItems, ElementsAre(SkippedItem::make(
                                       home_ / "Documents", StorageScannerSkipReason::searchTimeExceeded)));
}
