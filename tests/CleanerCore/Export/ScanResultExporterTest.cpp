/*
 * Checks how scan results leave the program, both cleanup candidates and storage insights, as JSON
 * and CSV. Small builders make reports with difficult paths, and the tests look at the text for
 * rows, lower bounds, omitted device backups and redacted names. Selected items are passed in as
 * ids made of a kind or category, a colon and the path. One test writes both formats to disk and
 * has a Python script read them with its own parsers, so mistakes shared by this program's writer
 * and reader would still show.
 */
#include <gmock/gmock.h>

#include "CleanerCore/Export/ScanResultExporter.h"
#include "testsupport/TestFolder.h"

using enum ReportExportPrivacyMode;
using Format = ScanResultExportFormat;
using Source = ScanResultExportSource;
using testing::HasSubstr;
using testing::Not;

namespace {

const Date exportedAt = Date::fromUnixSeconds(1'741'064'767.123);  // 2025-03-04T05:06:07.123Z

// The date is 2025-03-01T10:00:00Z, as the table test expects it. The path and category also make
// up the id by which a candidate is selected, such as
// "userCaches:/Users/me/Library/Caches/Thumbs".
CleanupCandidate candidate(const char* path, CleanupCategory category = CleanupCategory::userCaches) {
  return CleanupCandidate::make({.url = Path(path),
                                 .category = category,
                                 .sizeBytes = 1'048'576,
                                 .lastModified = Date::fromUnixSeconds(1'740'823'200),
                                 .isSelectedByDefault = true,
                                 .safety = CleanupSafety::safe});
}

// Complete on purpose: with its scanned root and nothing skipped, the totals of this report are
// exact and not lower bounds.
ScanReport cleanupReport() {
  return ScanReport::make({.candidates = {candidate("/Users/me/Library/Caches/Thumbs")},
                           .scannedRoots = {Path("/Users/me/Library/Caches")},
                           .hasCompletedScan = true});
}

/// With everything in it that a reader could stumble over.
MacStorageInsightReport insightReport() {
  const auto file = [](const char* path, FileInsightKind kind, std::int64_t size) {
    return FileInsight::make({.url = Path(path), .sizeBytes = size, .kind = kind, .detail = "Some detail"});
  };
  using enum FileInsightKind;
  // The first large file has quotes, a comma, a line break and a backslash in its name, the second
  // looks like a formula and ends in a byte that is not UTF-8. The folder of both is also in the
  // heatmap, so redaction must give it one label. The trimmed lists stand in the reverse of the
  // order in which they are expected in the export.
  return MacStorageInsightReport::make(
      {.heatmapItems = {StorageMapItem::make(
           {.url = Path("/h/Music"), .displayName = "~/Music", .itemCount = 12})},
       .largeFiles = {file("/h/Music/a \"b\",\nc\\d", largeFile, 30),
                      file("/h/Music/=SUM(A1)\xFF", largeFile, 20)},
       .duplicateGroups = {DuplicateFileGroup::make(
           {.id = "abc",
            .files = {file("/h/b", duplicate, 5), file("/h/c", duplicate, 5), file("/h/a", duplicate, 5)}})},
       .skippedItems = {{Path("/h/x"), "Permission denied"}},
       .systemSnapshot = SystemResourceSnapshot::of({.processorUse = 0.25, .uptime = 100'000}, exportedAt),
       .hasCompletedScan = true,
       .listsTrimmedAtResultLimit = {MacInsightResultList::securityFindings,
                                     MacInsightResultList::downloadFiles}});
}

Json parsed(const std::string& text) {
  return Json::parse(text).value();
}

std::string exported(const MacStorageInsightReport& report, Format format,
                     ReportExportPrivacyMode mode = full) {
  // The first id names the second large file with its raw byte, so selection has to match before
  // the text is made valid UTF-8. The unknown id must not be counted.
  return ScanResultExporter::exportInsights(report, {"largeFile:/h/Music/=SUM(A1)\xFF", "unknown"}, format,
                                            mode, exportedAt)
      .value();
}

}  // namespace

TEST(ScanResultExporter, NamesFilesAfterWhatTheyHold) {
  EXPECT_EQ(ScanResultExporter::fileName(Source::cleanup, exportedAt, Format::json, full),
            "tidewell-cleanup-20250304-050607.json");
  EXPECT_EQ(ScanResultExporter::fileName(Source::macInsights, exportedAt, Format::csv, redacted),
            "tidewell-macInsights-redacted-20250304-050607.csv");
}

TEST(ScanResultExporter, WritesACleanupAsATable) {
  const auto table = [](const ScanReport& report, ReportExportPrivacyMode mode) {
    return ScanResultExporter::exportCleanupScan(report, {"userCaches:/Users/me/Library/Caches/Thumbs"},
                                                 Format::csv, mode, false, exportedAt);
  };
  const std::string header =
      "export_kind,record_type,section,path,display_name,category,insight_kind,size_bytes,last_modified,"
      "safety,"
      "selected_by_default,selected,manual_review_required,reason,detail,duplicate_group_id,duplicate_role,"
      "proof_policy_version,proof_recommendation_state,proof_check_states,proof_requires_cleanup_"
      "revalidation,"
      "size_bytes_is_lower_bound\n";
  // An empty report still gives the header, and an id that matches no candidate adds no row.
  EXPECT_EQ(table({}, redacted), "privacy_mode,redacted\n" + header);
  // Insight and duplicate columns stay empty for a cleanup, so rows of both exports fit the same
  // header. The proof checks share one cell, parted by semicolons.
  EXPECT_EQ(
      table(cleanupReport(), full),
      header +
          "cleanup,candidate,cleanup,/Users/me/Library/Caches/Thumbs,Thumbs,userCaches,,1048576,"
          "2025-03-01T10:00:00.000Z,safe,true,true,false,,,,,cleanup-proof-v1,reviewReady,"
          "directNoTouchPath=passed;manualReviewPolicy=passed;cleanupTimeRevalidation=required,true,false\n");
}

TEST(ScanResultExporter, SaysWhenACleanupMayHaveMissedSomething) {
  // Gives the flag for the number of candidates first, then the one for the bytes.
  const auto bounds = [](const ScanReport& report, bool mayBeIncomplete = false) {
    const Json document = parsed(
        ScanResultExporter::exportCleanupScan(report, {}, Format::json, full, mayBeIncomplete, exportedAt));
    const Json& summary = *document.member("summary");
    return std::pair(*summary.member("candidateCountIsLowerBound")->boolean(),
                     *summary.member("reclaimableBytesIsLowerBound")->boolean());
  };
  ScanReport report = cleanupReport();
  EXPECT_EQ(bounds(report), std::pair(false, false));
  EXPECT_EQ(bounds(report, true), std::pair(true, true));
  // The candidate is known but not its whole size, so only the bytes become a lower bound.
  report.candidates[0].hasUnreadContent = true;
  EXPECT_EQ(bounds(report), std::pair(false, true));
  // A skipped folder may hide further candidates, so now the count is uncertain as well.
  report.skippedItems = {{Path("/a"), "Could not enumerate folder"}};
  EXPECT_EQ(bounds(report), std::pair(true, true));
  report = cleanupReport();
  // Without a scanned root nothing vouches for the totals, even though the report still says that
  // the scan was completed.
  report.scannedRoots.clear();
  EXPECT_EQ(bounds(report), std::pair(true, true));
}

TEST(ScanResultExporter, NeverTellsOfPhonesAndTablets) {
  ScanReport report = cleanupReport();
  const char* backup = "/Users/me/Library/Application Support/MobileSync/Backup/phone";
  // Filed under user caches, so only its path can give it away. The next candidate is the opposite
  // case, with a harmless path and the category of device backups.
  report.candidates.push_back(candidate(backup));
  report.candidates.push_back(candidate("/elsewhere", CleanupCategory::deviceBackups));
  report.skippedItems = {{Path(backup), "Permission denied"}};
  const std::string text =
      ScanResultExporter::exportCleanupScan(report, {}, Format::json, full, false, exportedAt);
  EXPECT_THAT(text, Not(HasSubstr("phone")));
  // The counts must leave the backups out too, or they would reveal that something was held back.
  // This also catches the second candidate, whose path lacks the word searched for above.
  EXPECT_THAT(text, HasSubstr("\"candidateCount\": 1"));
  EXPECT_THAT(text, HasSubstr("\"skippedCount\": 0"));
  // Slashes are escaped in the JSON text, so a search for the plain path would find nothing.
  EXPECT_THAT(text, HasSubstr(R"("path": "\/Users\/me\/Library\/Caches\/Thumbs")"));
}

TEST(ScanResultExporter, LeavesNoNameInARedactedExport) {
  const auto report = insightReport();
  for (const Format format : {Format::json, Format::csv}) {
    const std::string text = exported(report, format, redacted);
    // "/h" is looked for in both spellings, as JSON writes it with an escaped slash.
    for (const char* secret : {"Music", "SUM", "/h", "\\/h", "Some detail", "Permission", "abc"})
      EXPECT_THAT(text, Not(HasSubstr(secret)));
  }
  const Json document = parsed(exported(report, Format::json, redacted));
  EXPECT_EQ(*document.member("privacyMode")->text(), "redacted");
  const Json& file = document.member("largeFiles")->array()->front();
  EXPECT_EQ(*file.member("id")->text(), "<id:file-2>");
  // The folder is in the map, too.
  EXPECT_EQ(*file.member("parentPath")->text(), "<path:heatmap-1>");
  EXPECT_THAT(exported(report, Format::csv, redacted), HasSubstr("<text:largefiles-detail-1>"));
  // A full export carries no privacy member at all, so its presence alone marks a redacted one.
  EXPECT_EQ(parsed(exported(report, Format::json)).member("privacyMode"), nullptr);
}

TEST(ScanResultExporter, RefusesANumberThatIsNone) {
  auto report = insightReport();
  // JSON has no way to write infinity, so the export has to fail as a whole.
  report.systemSnapshot.uptime = 1.0 / 0.0;
  const TestFolder folder;
  const Path file = folder.write("export.json", "before");
  EXPECT_FALSE(ScanResultExporter::writeInsightsExport(report, {}, Format::json, full, file, exportedAt));
  // The refusal must come before the file is opened for writing, or an earlier export would be
  // lost.
  EXPECT_EQ(contentOf(file), "before");
}

/// Another program's readers have the last word.
TEST(ScanResultExporter, IsReadByOthers) {
  const TestFolder folder;
  // The assertion leaves only this lambda. After a failed write the script still runs and fails on
  // the missing file.
  const auto write = [&](const char* name, Format format) {
    const auto written = ScanResultExporter::writeInsightsExport(
        insightReport(), {"largeFile:/h/Music/=SUM(A1)\xFF", "unknown"}, format, full, folder / name,
        exportedAt);
    ASSERT_TRUE(written);
  };
  write("export.json", Format::json);
  write("export.csv", Format::csv);
  // In a raw literal the escapes reach Python as they stand, and Python resolves them. The wasted
  // bytes are 10 because two of the three copies of 5 bytes are superfluous. DictReader puts
  // surplus cells under the key None and fills missing ones with None, so that check proves each
  // row as wide as the header. The rows are one heatmap item, two large files, three duplicates,
  // the snapshot and the skipped item.
  const Path program = folder.write("check.py", R"(
import csv, json, sys
document = json.load(open(sys.argv[1] + "/export.json", encoding="utf-8"))
rows = list(csv.DictReader(open(sys.argv[1] + "/export.csv", encoding="utf-8", newline="")))

assert document["schemaVersion"] == 1 and document["exportedAt"] == "2025-03-04T05:06:07.123Z"
summary = document["summary"]
assert summary["selectedCount"] == 1 and summary["duplicateFileCount"] == 3
assert summary["duplicateWastedBytes"] == 10
assert summary["listsTrimmedAtResultLimit"] == ["downloadFiles", "securityFindings"]
assert [file["path"] for file in document["largeFiles"]] == ['/h/Music/a "b",\nc\\d', "/h/Music/=SUM(A1)\ufffd"]
assert [file["selected"] for file in document["largeFiles"]] == [False, True]
group = document["duplicateGroups"][0]
assert group["keeperRecommendationReasons"] == ["deterministicPathTieBreak"]
assert [file["duplicateRole"] for file in group["files"]] == ["keeper", "duplicate", "duplicate"]
assert {file["duplicateGroupID"] for file in group["files"]} == {"abc"}
assert document["systemSnapshot"]["normalizedCPULoad"] == 0.25

assert all(None not in row and None not in row.values() for row in rows)
kinds = [row["record_type"] for row in rows]
assert kinds == ["heatmap"] + ["file"] * 5 + ["system_snapshot", "skipped"], kinds
assert rows[0]["detail"] == "items=12; truncated=false"
assert rows[1]["path"] == document["largeFiles"][0]["path"]
assert rows[2]["display_name"] == "'=SUM(A1)\ufffd" and rows[2]["selected"] == "true"
assert [row["duplicate_role"] for row in rows[3:6]] == ["keeper", "duplicate", "duplicate"]
assert "; uptime_seconds=100000.0; " in rows[6]["detail"]
)");
  // Needs python3 on the search path. A failed assert ends the script with a status other than 0,
  // and the quotes keep blanks in the paths together.
  EXPECT_EQ(std::system(("python3 '" + program.bytes() + "' '" + folder.path().bytes() + "'").c_str()), 0);
}
