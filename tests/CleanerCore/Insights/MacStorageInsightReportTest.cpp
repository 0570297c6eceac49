#include <gmock/gmock.h>

#include "CleanerCore/Insights/MacStorageInsightReport.h"

using enum MacInsightResultList;
using testing::ElementsAre;

namespace {

FileInsight file(const char* path, std::int64_t size, std::optional<Date> modified = {}) {
  return FileInsight::make({.url = Path(path), .sizeBytes = size, .lastModified = modified});
}

}  // namespace

TEST(FileInsight, FollowsFromItsPlace) {
  const auto insight = FileInsight::make({.url = Path("/Users/me/x/../Movies/a.mov"),
                                          .sizeBytes = -5,
                                          .kind = FileInsightKind::largeFile,
                                          .safety = CleanupSafety::safe});
  EXPECT_EQ(insight.id, "largeFile:/Users/me/Movies/a.mov");
  EXPECT_EQ(insight.parentPath, "/Users/me/Movies");
  EXPECT_EQ(insight.sizeBytes, 0);
  const CleanupCandidate candidate = insight.cleanupCandidate(CleanupCategory::customFolder);
  EXPECT_EQ(candidate.id, "customFolder:/Users/me/Movies/a.mov");
  EXPECT_FALSE(candidate.isSelectedByDefault);
  EXPECT_EQ(fromJson<FileInsight>(toJson(insight)), insight);
  EXPECT_EQ(toJson(insight).object()->find("lastModified"), nullptr);
}

TEST(MacStorageInsightReport, ShowsTheLargestAndOldestFirst) {
  const Date early = {1};
  const auto report = MacStorageInsightReport::make(
      {.largeFiles = {file("/a/c", 10, early), file("/a/d", 10), file("/a/b", 10, early), file("/z", 20)}});
  std::vector<std::string> paths;
  for (const FileInsight& each : report.largeFiles) paths.push_back(each.url.bytes());
  EXPECT_THAT(paths, ElementsAre("/z", "/a/b", "/a/c", "/a/d"));
}

TEST(MacStorageInsightReport, ForgetsFilesThatHaveGone) {
  const auto report = MacStorageInsightReport::make(
      {.heatmapItems = {StorageMapItem::make({.url = Path("/h/Movies"), .sizeBytes = 100, .itemCount = 9}),
                        StorageMapItem::make({.url = Path("/h/Mov"), .sizeBytes = 5, .itemCount = 1})},
       .largeFiles = {file("/h/Movies/a", 30), file("/h/Movies/b", 20)},
       .downloadFiles = {file("/h/Movies/a", 30)},
       .duplicateGroups = {{.id = "three", .files = {file("/h/x", 7), file("/h/y", 7), file("/h/z", 7)}},
                           {.id = "two", .files = {file("/h/Movies/a", 30), file("/h/copy", 30)}}}});
  const auto left = report.removing({Path("/h/Movies/a"), Path("/h/y"), Path("/elsewhere")});
  EXPECT_EQ(left.heatmapItems[0].sizeBytes, 70) << "once, though three lists have the file";
  EXPECT_EQ(left.heatmapItems[0].itemCount, 8);
  EXPECT_EQ(left.heatmapItems[1], report.heatmapItems[1]);
  EXPECT_EQ(left.largeFiles, std::vector{file("/h/Movies/b", 20)});
  EXPECT_TRUE(left.downloadFiles.empty());
  ASSERT_EQ(left.duplicateGroups.size(), 1U) << "a single copy is no duplicate";
  ASSERT_EQ(left.duplicateGroups[0].files.size(), 2U);
  for (const FileInsight& each : left.duplicateGroups[0].files)
    EXPECT_EQ(each.detail, "Duplicate set · 2 copies");
}

TEST(MacStorageInsightReport, SaysWhichListsMayLackSomething) {
  EXPECT_TRUE(MacStorageInsightReport::empty().mayBeIncomplete(largeFiles));
  MacStorageInsightReport report = {
      .skippedItems = {{Path("/a"), "Recently modified", ItemCause::recentlyModified},
                       {Path("/b"), "Empty item", ItemCause::empty}},
      .hasCompletedScan = true,
      .listsTrimmedAtResultLimit = {largeFiles}};
  EXPECT_TRUE(report.mayBeIncomplete(largeFiles));
  EXPECT_FALSE(report.mayBeIncomplete(downloadFiles));
  report.skippedItems.push_back({Path("/c"), "recently modified"});
  EXPECT_TRUE(report.mayBeIncomplete(downloadFiles));
}

TEST(MacStorageInsightReport, ReadsReportsOfOlderVersions) {
  const auto report = MacStorageInsightReport::make({.largeFiles = std::vector(250, file("/a", 1)),
                                                     .securityFindings = std::vector(249, file("/a", 1)),
                                                     .systemSnapshot = SystemResourceSnapshot::capture(),
                                                     .hasCompletedScan = true,
                                                     .listsTrimmedAtResultLimit = {downloadFiles}});
  const Json current = toJson(report);
  EXPECT_EQ(fromJson<MacStorageInsightReport>(current), report);

  const auto with = [&](std::initializer_list<JsonMember> changes) {
    Json json = current;
    for (const JsonMember& change : changes) (*json.object())[change.key] = change.value;
    return fromJson<MacStorageInsightReport>(json);
  };
  const auto older = with({{"hasCompletedScan", Json()},
                           {"scannedRoots", Json::Array{"file:///home/ann"}},
                           {"listsTrimmedAtResultLimit", Json::Array{"downloadFiles", "unknown"}}});
  ASSERT_TRUE(older);
  EXPECT_TRUE(older->hasCompletedScan);
  EXPECT_THAT(older->listsTrimmedAtResultLimit, ElementsAre(largeFiles));
  EXPECT_FALSE(with({{"hasCompletedScan", Json()}})->hasCompletedScan);
  EXPECT_FALSE(with({{"hasCompletedScan", "yes"}}));
  EXPECT_FALSE(with({{"scannedRoots", "yes"}}));
  EXPECT_FALSE(with({{"largeFiles", Json()}}));
}
