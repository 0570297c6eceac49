/*
 * Sorts the history newest first and renders it as indented JSON or as CSV. Both renderers ask one
 * AuditTexts object for the paths, names and failure reasons, and it decides between token and
 * plain text; its redactor lasts for the whole document, so all entries share the tokens. Numbers,
 * dates, ids and raw values go out the same in both privacy modes. The JSON has a summary computed
 * from the entries themselves, not from the rows; the CSV has neither the summary nor the export
 * date.
 */
#include "CleanerCore/Export/CleanupAuditExporter.h"

#include <algorithm>
#include <fmt/ranges.h>
#include <ranges>

#include "CleanerCore/Export/CsvTable.h"
#include "CleanerCore/Export/ExportTexts.h"
#include "foundation/Files.h"

namespace {

using Entries = std::vector<CleanupAuditEntry>;
using Texts = std::vector<std::string>;

class AuditTexts : public ExportTexts {
 public:
  using ExportTexts::ExportTexts;

  std::string itemName(const std::string& itemName) { return name(itemName, "cleaned-item"); }
  std::string originalPath(const CleanedItem& item) {
    return path(item.candidate.url.bytes(), "cleaned-original");
  }
  // Dereferences destinationURL, so it may be called only for an item that has one. Both callers
  // ask wasMovedToTrash() first.
  std::string trashPath(const CleanedItem& item) {
    return path(item.destinationURL->bytes(), "cleaned-trash");
  }
  Texts samplePaths(const CleanupAuditEntry& entry) {
    Texts paths;
    for (const std::string& sample : entry.samplePaths) paths.push_back(path(sample, "sample"));
    return paths;
  }
  Texts failureReasons(const CleanupAuditEntry& entry) {
    Texts reasons;
    for (const std::string& reason : entry.failureReasons) reasons.push_back(text(reason, "failure-reason"));
    return reasons;
  }
};

// Takes a number below 0 as 0, so that it can't lower a total: -3 and 5 add up to 5, not 2. The
// rows of the entries still show the number as recorded.
std::int64_t counted(std::int64_t number) {
  return std::max<std::int64_t>(number, 0);
}

// The JSON document

/// What one cleanup moved to the Trash.
struct TrashMoves {
  std::int64_t itemCount = 0;
  std::int64_t bytes = 0;
  bool isItemCountLowerBound = false;
  bool isBytesLowerBound = false;

  // Uses the entry's own counters when the mode is moveToTrash, gives zeros for another mode, and
  // falls back on the listed items when no mode is recorded. The last can fall short: with a
  // succeededItemCount of 5 and three listed items that were moved, it gives an itemCount of 3,
  // the sum of their sizes, and true for both lower bounds.
  static TrashMoves of(const CleanupAuditEntry& cleanup) {
    if (cleanup.mode == CleaningMode::moveToTrash)
      return {counted(cleanup.succeededItemCount), counted(cleanup.affectedBytes), false,
              cleanup.isAffectedBytesLowerBound};
    if (cleanup.mode) return {};
    // Without a mode only the listed items tell, and not all are listed.
    auto moved = cleanup.cleanedItems | std::views::filter(&CleanedItem::wasMovedToTrash);
    const std::int64_t count = std::ranges::distance(moved);
    // Fewer listed than succeeded means that some items are unknown, in number and in size, so one
    // test serves both flags. Equal numbers, such as 3 and 3, count as exact.
    const bool isLowerBound = count < cleanup.succeededItemCount;
    return {count, saturatingTotal(moved, &CleanedItem::sizeBytes), isLowerBound, isLowerBound};
  }
};

// The figures don't all cover the same entries. Cleanups are `clean` entries that aren't purges,
// others are all entries but the purges, restores included, while entryCount, failedItemCount and
// cancelledCount cover everything. With 100 bytes cleaned, 40 restored and 70 purged,
// affectedBytes is 140 and trashPurgedBytes is 70.
JsonObject summaryOf(const Entries& entries) {
  const auto isCleanup = [](const CleanupAuditEntry& entry) {
    return entry.operation == CleanupAuditOperation::clean && !entry.isTrashPurge();
  };
  const auto succeeded = [](const CleanupAuditEntry& entry) { return counted(entry.succeededItemCount); };
  const auto affected = [](const CleanupAuditEntry& entry) { return counted(entry.affectedBytes); };
  // Filter views walk the entries again on each use and can't be iterated when const, hence the
  // plain `auto`. They refer to `entries` and hold no copies.
  auto purges = entries | std::views::filter(&CleanupAuditEntry::isTrashPurge);
  auto others = entries | std::views::filter(std::not_fn(&CleanupAuditEntry::isTrashPurge));
  auto cleanups = entries | std::views::filter(isCleanup);
  std::vector<TrashMoves> moves;
  std::ranges::transform(cleanups, std::back_inserter(moves), TrashMoves::of);

  JsonObject summary = {
      {"entryCount", entries.size()},
      {"cleanCount", std::ranges::distance(cleanups)},
      {"restoreCount",
       std::ranges::count(entries, CleanupAuditOperation::restore, &CleanupAuditEntry::operation)},
      {"requestedBytes", saturatingTotal(others, &CleanupAuditEntry::requestedBytes)},
      {"affectedBytes", saturatingTotal(others, &CleanupAuditEntry::affectedBytes)},
      {"affectedBytesIsLowerBound",
       std::ranges::any_of(others, &CleanupAuditEntry::isAffectedBytesLowerBound)},
      {"failedItemCount", saturatingTotal(entries, &CleanupAuditEntry::failedItemCount)},
      {"cancelledCount", std::ranges::count(entries, true, &CleanupAuditEntry::wasCancelled)},
      {"cleanedItemCount", saturatingTotal(cleanups, succeeded)},
      {"trashMovedItemCount", saturatingTotal(moves, &TrashMoves::itemCount)},
      {"trashMovedBytes", saturatingTotal(moves, &TrashMoves::bytes)},
      {"trashMovedItemCountIsLowerBound", std::ranges::any_of(moves, &TrashMoves::isItemCountLowerBound)},
      {"trashMovedBytesIsLowerBound", std::ranges::any_of(moves, &TrashMoves::isBytesLowerBound)}};
  // These keys appear only when there is a purge, so a reader must take their absence as none.
  if (!purges.empty()) {
    summary["trashPurgeCount"] = std::ranges::distance(purges);
    summary["trashPurgedItemCount"] = saturatingTotal(purges, succeeded);
    summary["trashPurgedBytes"] = saturatingTotal(purges, affected);
    summary["trashPurgedBytesIsLowerBound"] =
        std::ranges::any_of(purges, &CleanupAuditEntry::isAffectedBytesLowerBound);
  }
  return summary;
}

JsonObject jsonRow(const CleanedItem& item, AuditTexts& texts) {
  JsonObject row = {{"originalPath", texts.originalPath(item)},
                    {"displayName", texts.itemName(item.candidate.displayName)},
                    {"category", rawValue(item.candidate.category)},
                    {"sizeBytes", item.candidate.sizeBytes},
                    {"restoreDetailsRecorded", item.isRestoreAuthorized()}};
  if (item.wasMovedToTrash()) row["trashPath"] = texts.trashPath(item);
  return row;
}

// Writes the counters as recorded. Mode, trigger and the lower bound flag get a key only when they
// are set, whereas the CSV has a column for them in each row.
JsonObject jsonRow(const CleanupAuditEntry& entry, AuditTexts& texts) {
  JsonObject row = {{"id", entry.id.text()},
                    {"occurredAt", entry.occurredAt.isoText()},
                    {"operation", rawValue(entry.operation)},
                    {"source", rawValue(entry.source)},
                    {"requestedItemCount", entry.requestedItemCount},
                    {"requestedBytes", entry.requestedBytes},
                    {"succeededItemCount", entry.succeededItemCount},
                    {"failedItemCount", entry.failedItemCount},
                    {"affectedBytes", entry.affectedBytes},
                    {"wasCancelled", entry.wasCancelled},
                    {"samplePaths", toJson(texts.samplePaths(entry))},
                    {"failureReasons", toJson(texts.failureReasons(entry))}};
  // Runs after the initialiser above, so the sample paths and failure reasons are asked for before
  // the texts of the cleaned items.
  Json::Array items;
  for (const CleanedItem& item : entry.cleanedItems) items.push_back(jsonRow(item, texts));
  row["cleanedItems"] = std::move(items);
  if (entry.mode) row["mode"] = rawValue(*entry.mode);
  if (entry.trigger) row["trigger"] = rawValue(*entry.trigger);
  if (entry.isAffectedBytesLowerBound) row["affectedBytesIsLowerBound"] = true;
  return row;
}

std::string jsonDocument(const Entries& entries, ReportExportPrivacyMode privacyMode, Date exportedAt) {
  AuditTexts texts(privacyMode);
  Json::Array rows;
  for (const CleanupAuditEntry& entry : entries) rows.push_back(jsonRow(entry, texts));
  JsonObject document = {{"schemaVersion", 1},
                         {"kind", "cleanupAudit"},
                         {"exportedAt", exportedAt.isoText()},
                         {"summary", summaryOf(entries)},
                         {"entries", std::move(rows)}};
  if (privacyMode == ReportExportPrivacyMode::redacted) document["privacyMode"] = rawValue(privacyMode);
  // There is no fraction in it, the one thing that can't always be written.
  return Json(std::move(document)).write({.pretty = true}).value();
}

// The CSV table

std::string joined(const Texts& texts) {
  return fmt::format("{}", fmt::join(texts, " | "));
}

std::string flag(bool value) {
  return value ? "true" : "false";
}

// The fields are matched to the header in csvDocument() by position alone, so a change here needs
// the same change there. Lists go into one field each, and a missing mode or trigger becomes an
// empty one.
Texts csvRow(const CleanupAuditEntry& entry, AuditTexts& texts) {
  Texts originalPaths, trashPaths;
  for (const CleanedItem& item : entry.cleanedItems) originalPaths.push_back(texts.originalPath(item));
  // Leaves out items that weren't moved, so the two lists can differ in length: of three items
  // with two moved, there are three original paths and two trash paths, and the second of one
  // needn't belong to the second of the other.
  for (const CleanedItem& item : entry.cleanedItems)
    if (item.wasMovedToTrash()) trashPaths.push_back(texts.trashPath(item));
  return {entry.id.text(),
          entry.occurredAt.isoText(),
          std::string(rawValue(entry.operation)),
          std::string(rawValue(entry.source)),
          std::string(entry.mode ? rawValue(*entry.mode) : ""),
          std::to_string(entry.requestedItemCount),
          std::to_string(entry.requestedBytes),
          std::to_string(entry.succeededItemCount),
          std::to_string(entry.failedItemCount),
          std::to_string(entry.affectedBytes),
          flag(entry.wasCancelled),
          joined(texts.samplePaths(entry)),
          joined(texts.failureReasons(entry)),
          std::to_string(entry.cleanedItems.size()),
          joined(originalPaths),
          joined(trashPaths),
          std::to_string(std::ranges::count_if(entry.cleanedItems, &CleanedItem::isRestoreAuthorized)),
          std::string(entry.trigger ? rawValue(*entry.trigger) : ""),
          flag(entry.isAffectedBytesLowerBound)};
}

std::string csvDocument(const Entries& entries, ReportExportPrivacyMode privacyMode) {
  std::vector<Texts> rows;
  // Comes before the header, so a redacted table has its column names in the second line. A reader
  // has to check the first field.
  if (privacyMode == ReportExportPrivacyMode::redacted) rows.push_back({"privacy_mode", "redacted"});
  rows.push_back({"audit_id", "occurred_at", "operation", "source", "mode", "requested_item_count",
                  "requested_bytes", "succeeded_item_count", "failed_item_count", "affected_bytes",
                  "was_cancelled", "sample_paths", "failure_reasons", "cleaned_item_count",
                  "cleaned_item_original_paths", "cleaned_item_trash_paths",
                  "cleaned_item_restore_details_recorded_count", "trigger", "affected_bytes_is_lower_bound"});
  AuditTexts texts(privacyMode);
  for (const CleanupAuditEntry& entry : entries) rows.push_back(csvRow(entry, texts));
  return csvTable(rows);
}

}  // namespace

std::string CleanupAuditExporter::fileName(Date exportedAt, ScanResultExportFormat format,
                                           ReportExportPrivacyMode privacyMode) {
  const bool isRedacted = privacyMode == ReportExportPrivacyMode::redacted;
  return fmt::format("tidewell-cleanup-history{}-{}.{}", isRedacted ? "-redacted" : "",
                     exportedAt.fileStamp(), rawValue(format));
}

std::string CleanupAuditExporter::exportEntries(std::vector<CleanupAuditEntry> entries,
                                                ScanResultExportFormat format,
                                                ReportExportPrivacyMode privacyMode, Date exportedAt) {
  // Sorts its own parameter, not a list that the caller still holds. With std::greater, equal
  // times count as equal and the stable sort leaves them as they were: 10, 30a, 30b becomes 30a,
  // 30b, 10.
  std::ranges::stable_sort(entries, std::greater(), &CleanupAuditEntry::occurredAt);
  return format == ScanResultExportFormat::json ? jsonDocument(entries, privacyMode, exportedAt)
                                                : csvDocument(entries, privacyMode);
}

std::expected<void, FileError> CleanupAuditExporter::write(std::vector<CleanupAuditEntry> entries,
                                                           ScanResultExportFormat format,
                                                           ReportExportPrivacyMode privacyMode,
                                                           const Path& url, Date exportedAt) {
  return files::write(url, exportEntries(std::move(entries), format, privacyMode, exportedAt));
}
