/*
 * Checks the text that the audit history exporter makes of given entries, as JSON and as CSV, in
 * full and redacted. Most tests start from one shared entry filled with awkward values, export it
 * at a fixed date and compare the document, the table or the summary with literal expectations.
 * The others cover the order of entries, the sums, the file name and the CSV writer underneath,
 * which has to keep spreadsheets from reading cells as formulas.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <limits>

#include "CleanerCore/Export/CleanupAuditExporter.h"
#include "CleanerCore/Export/CsvTable.h"
#include "testsupport/TestFolder.h"
#include "testsupport/TestZone.h"

using testing::StartsWith;
using enum ReportExportPrivacyMode;
using enum ScanResultExportFormat;

namespace {

// Adding anything positive to this overflows, which shows whether the sums stop at the limit.
constexpr std::int64_t highest = std::numeric_limits<std::int64_t>::max();
const Date date = Date::fromUnixSeconds(1741064767.123);

// Holds an empty path, a text with comma and quotes, a byte that is not UTF-8, a name like a
// formula and a negative size. Only the first item has a place in the Trash and a restore
// identity. One item counts as succeeded although two are listed.
const CleanupAuditEntry cleanup = {
    .id = Uuid::parse("A1B2C3D4-0000-4000-8000-00000000002A").value(),
    .occurredAt = date,
    .mode = CleaningMode::moveToTrash,
    .requestedItemCount = 2,
    .requestedBytes = 30,
    .succeededItemCount = 1,
    .failedItemCount = 1,
    .affectedBytes = -5,
    .samplePaths = {"/c/a", ""},
    .failureReasons = {"Busy, \"very\""},
    .cleanedItems = {{.candidate = {.url = Path("/c/\xFF"), .displayName = "=1", .sizeBytes = 10},
                      .destinationURL = Path("/c/a"),
                      .restoreSourceIdentity = FileResourceIdentity()},
                     {.candidate = {.url = Path("/c/b"), .displayName = "b", .sizeBytes = 20}}},
    .chainLink = CleanupAuditChainLink()};

Json documentOf(std::vector<CleanupAuditEntry> entries, ReportExportPrivacyMode mode = full) {
  return Json::parse(CleanupAuditExporter::exportEntries(std::move(entries), json, mode, date)).value();
}

}  // namespace

TEST(CleanupAuditExporter, WritesWhatWasRecorded) {
  // The byte that is not UTF-8 comes out as the replacement character, and a missing Trash path is
  // left out instead of written as null. The cleaned item count of the summary follows the one
  // recorded success, not the two listed items. The negative affected bytes stay as recorded,
  // while the bytes moved to the Trash are 0.
  EXPECT_EQ(documentOf({cleanup}), Json::parse(R"({
    "schemaVersion": 1, "kind": "cleanupAudit", "exportedAt": "2025-03-04T05:06:07.123Z",
    "summary": {
      "entryCount": 1, "cleanCount": 1, "restoreCount": 0, "requestedBytes": 30, "affectedBytes": -5,
      "affectedBytesIsLowerBound": false, "failedItemCount": 1, "cancelledCount": 0, "cleanedItemCount": 1,
      "trashMovedItemCount": 1, "trashMovedBytes": 0, "trashMovedItemCountIsLowerBound": false,
      "trashMovedBytesIsLowerBound": false},
    "entries": [{
      "id": "A1B2C3D4-0000-4000-8000-00000000002A", "occurredAt": "2025-03-04T05:06:07.123Z",
      "operation": "clean", "source": "cleanupDashboard", "mode": "moveToTrash", "requestedItemCount": 2,
      "requestedBytes": 30, "succeededItemCount": 1, "failedItemCount": 1, "affectedBytes": -5,
      "wasCancelled": false, "samplePaths": ["/c/a", ""], "failureReasons": ["Busy, \"very\""],
      "cleanedItems": [
        {"originalPath": "/c/�", "displayName": "=1", "category": "userCaches", "sizeBytes": 10,
         "trashPath": "/c/a", "restoreDetailsRecorded": true},
        {"originalPath": "/c/b", "displayName": "b", "category": "userCaches", "sizeBytes": 20,
         "restoreDetailsRecorded": false}]}]})"));
  // Lists share one cell, joined by " | ", so the empty second sample path leaves a separator with
  // nothing behind it. The number -5 gets an apostrophe because it starts with a minus. Unlike the
  // summary in JSON, the cleaned item count here is that of the listed items, 2.
  EXPECT_EQ(
      CleanupAuditExporter::exportEntries({cleanup}, csv, full, date),
      "audit_id,occurred_at,operation,source,mode,requested_item_count,requested_bytes,"
      "succeeded_item_count,failed_item_count,affected_bytes,was_cancelled,sample_paths,failure_reasons,"
      "cleaned_item_count,cleaned_item_original_paths,cleaned_item_trash_paths,"
      "cleaned_item_restore_details_recorded_count,trigger,affected_bytes_is_lower_bound\n"
      "A1B2C3D4-0000-4000-8000-00000000002A,2025-03-04T05:06:07.123Z,clean,cleanupDashboard,moveToTrash,"
      "2,30,1,1,'-5,false,/c/a | ,\"Busy, \"\"very\"\"\",2,/c/� | /c/b,/c/a,1,,false\n");
}

TEST(CleanupAuditExporter, NamesNothingWhenRedactedAndKeepsEqualThingsEqual) {
  const Json document = documentOf({cleanup}, redacted);
  EXPECT_EQ(*document.member("privacyMode"), "redacted");
  const Json& row = document.member("entries")->array()->front();
  // An empty path gives nothing away and stays empty.
  EXPECT_EQ(*row.member("samplePaths"), (Json::Array{"<path:sample-1>", ""}));
  EXPECT_EQ(*row.member("failureReasons"), Json::Array{"<text:failure-reason-1>"});
  const Json& item = row.member("cleanedItems")->array()->front();
  // Paths share one running number, and a label keeps the place where its path was first met:
  // "/c/a" is sample 1, this one is number 2. The Trash path equals the sample path and so gets
  // its label again.
  EXPECT_EQ(*item.member("originalPath"), "<path:cleaned-original-2>");
  EXPECT_EQ(*item.member("displayName"), "<name:cleaned-item-1>");
  EXPECT_EQ(*item.member("trashPath"), "<path:sample-1>");

  const std::string table = CleanupAuditExporter::exportEntries({cleanup}, csv, redacted, date);
  EXPECT_THAT(table, StartsWith("privacy_mode,redacted\naudit_id,"));
  // The table labels the paths of the cleaned items first. "/c/a" is therefore met as the third
  // path, in the Trash, and its sample column repeats that label.
  EXPECT_TRUE(
      table.ends_with(",<path:cleaned-trash-3> | ,<text:failure-reason-1>,2,"
                      "<path:cleaned-original-1> | <path:cleaned-original-2>,<path:cleaned-trash-3>,"
                      "1,,false\n"))
      << table;
}

TEST(CleanupAuditExporter, SortsByTimeAloneAndKeepsEqualsInPlace) {
  std::vector<CleanupAuditEntry> entries(4);
  for (size_t index = 0; index < entries.size(); ++index)
    entries[index].requestedItemCount = static_cast<int>(index);
  // The other ids are all zeros. Breaking ties by id would give 0, 2, 1 or 1, 0, 2 for the three
  // entries of equal date instead of 0, 1, 2.
  entries[1].id = Uuid::random();
  entries[3].occurredAt = {1};
  const Json document = documentOf(entries);
  std::vector<int> order;
  for (const Json& row : *document.member("entries")->array())
    order.push_back(*row.member("requestedItemCount")->integer<int>());
  EXPECT_EQ(order, (std::vector{3, 0, 1, 2}));
}

TEST(CleanupAuditExporter, CountsPurgesOfTheTrashApart) {
  // Used twice below: 4 + 4 items are purged, and twice the highest number of bytes must stay at
  // the highest. Neither these bytes nor their lower bound may reach the plain affected bytes,
  // which are 6 - 5 = 1.
  const CleanupAuditEntry purge = {.mode = CleaningMode::deletePermanently,
                                   .requestedBytes = 100,
                                   .succeededItemCount = 4,
                                   .failedItemCount = -1,
                                   .affectedBytes = highest,
                                   .trigger = CleanupAuditTrigger::emptyTrash,
                                   .isAffectedBytesLowerBound = true};
  // Its requested bytes are already at the limit, so adding the 30 of the old entry must not wrap
  // around.
  const CleanupAuditEntry restore = {.operation = CleanupAuditOperation::restore,
                                     .requestedBytes = highest,
                                     .succeededItemCount = 3,
                                     .affectedBytes = 6,
                                     .wasCancelled = true};
  CleanupAuditEntry old = cleanup;  // Without a mode, and with more done than listed.
  old.mode = {};
  // Five succeeded, but only one listed item has a place in the Trash. The summary can vouch for
  // that one and its 10 bytes and marks both figures as lower bounds.
  old.succeededItemCount = 5;
  EXPECT_EQ(*documentOf({purge, purge, restore, old}).member("summary"), Json::parse(R"({
      "entryCount": 4, "cleanCount": 1, "restoreCount": 1, "requestedBytes": 9223372036854775807,
      "affectedBytes": 1, "affectedBytesIsLowerBound": false, "failedItemCount": -1, "cancelledCount": 1,
      "cleanedItemCount": 5, "trashMovedItemCount": 1, "trashMovedBytes": 10,
      "trashMovedItemCountIsLowerBound": true, "trashMovedBytesIsLowerBound": true, "trashPurgeCount": 2,
      "trashPurgedItemCount": 8, "trashPurgedBytes": 9223372036854775807,
      "trashPurgedBytesIsLowerBound": true})"));
}

TEST(CleanupAuditExporter, NamesFilesInUtc) {
  // Seoul is nine hours ahead of UTC, so a name made from local time would end in 140607 instead
  // of 050607.
  const TestZone zone("Asia/Seoul");
  EXPECT_EQ(CleanupAuditExporter::fileName(date, csv, redacted),
            "tidewell-cleanup-history-redacted-20250304-050607.csv");
  const TestFolder folder;
  const Path file = folder / CleanupAuditExporter::fileName(date, json, full);
  EXPECT_EQ(file.name(), "tidewell-cleanup-history-20250304-050607.json");
  ASSERT_TRUE(CleanupAuditExporter::write({cleanup}, json, full, file, date));
  EXPECT_EQ(contentOf(file), CleanupAuditExporter::exportEntries({cleanup}, json, full, date));
}

TEST(CsvTable, GivesSpreadsheetsNoFormulas) {
  // The apostrophe goes in front of the whole cell, even if blanks, a tab or a no-break space
  // precede the sign; "1=1" is left alone. Quoting comes after that, so the apostrophe of "=a,b"
  // ends up inside the quotes. A carriage return also needs quotes, and short rows are not filled
  // up.
  EXPECT_EQ(
      csvTable({{"=1", "+1", "-1", "@a", " \t=1", "\u00A0=1", "1=1", "", " "}, {"=a,b", "a\rb"}, {"a\"b"}}),
      "'=1,'+1,'-1,'@a,' \t=1,'\u00A0=1,1=1,, \n\"'=a,b\",\"a\rb\"\n\"a\"\"b\"\n");
}
