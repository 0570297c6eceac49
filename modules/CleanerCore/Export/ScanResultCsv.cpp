/*
 * Turns a report into rows of one fixed set of columns and lets csvTable() write them. The two
 * functions at the end create a Table, feed it the parts of the report in a set order and take its
 * text. The public overloads of add() fill a Row for each item, and the private one flattens it
 * into a line by the list of columns. The order of the calls counts twice: it is the order of the
 * lines and that in which redacted texts get their numbers.
 */
#include "CleanerCore/Export/ScanResultCsv.h"

#include <fmt/ranges.h>

#include "CleanerCore/Export/CsvTable.h"
#include "CleanerCore/Export/ExportTexts.h"
#include "CleanerCore/Safety/CleanupProofCard.h"

namespace {

using IDs = ScanResultExporter::IDs;

/// Both tables have the same columns. Each kind of item fills its own.
struct Row {
  // Designated initialisers must name members in the order of declaration, so moving one here can
  // also change the order in which the texts are asked for.
  std::string exportKind = {};
  std::string recordType = {};
  std::string section = {};
  std::string path = {};
  std::string displayName = {};
  std::string category = {};
  std::string insightKind = {};
  std::string sizeBytes = {};
  std::string lastModified = {};
  std::string safety = {};
  std::string selectedByDefault = {};
  std::string selected = {};
  std::string manualReviewRequired = {};
  std::string reason = {};
  std::string detail = {};
  std::string duplicateGroupID = {};
  std::string duplicateRole = {};
  std::string proofPolicyVersion = {};
  std::string proofRecommendationState = {};
  std::string proofCheckStates = {};
  std::string proofRequiresCleanupRevalidation = {};
  std::string sizeBytesIsLowerBound = {};
};

struct Column {
  const char* name;
  std::string Row::* cell;
};
// The one place that sets the names and the order of the columns, for header and rows alike. A new
// member of Row shows up in the table only once it has an entry here.
constexpr Column columns[] = {
    {"export_kind", &Row::exportKind},
    {"record_type", &Row::recordType},
    {"section", &Row::section},
    {"path", &Row::path},
    {"display_name", &Row::displayName},
    {"category", &Row::category},
    {"insight_kind", &Row::insightKind},
    {"size_bytes", &Row::sizeBytes},
    {"last_modified", &Row::lastModified},
    {"safety", &Row::safety},
    {"selected_by_default", &Row::selectedByDefault},
    {"selected", &Row::selected},
    {"manual_review_required", &Row::manualReviewRequired},
    {"reason", &Row::reason},
    {"detail", &Row::detail},
    {"duplicate_group_id", &Row::duplicateGroupID},
    {"duplicate_role", &Row::duplicateRole},
    {"proof_policy_version", &Row::proofPolicyVersion},
    {"proof_recommendation_state", &Row::proofRecommendationState},
    {"proof_check_states", &Row::proofCheckStates},
    {"proof_requires_cleanup_revalidation", &Row::proofRequiresCleanupRevalidation},
    {"size_bytes_is_lower_bound", &Row::sizeBytesIsLowerBound},
};

std::string flag(bool value) {
  return value ? "true" : "false";
}

std::string dateText(const std::optional<Date>& date) {
  return date ? date->isoText() : "";
}

// Packs the checks into one field, as kind=state pairs with semicolons between them; a card
// without checks gives an empty field.
std::string checkStates(const CleanupProofCard& card) {
  std::vector<std::string> states;
  for (const CleanupProofCheck& check : card.checks)
    states.push_back(fmt::format("{}={}", rawValue(check.kind), rawValue(check.state)));
  return fmt::format("{}", fmt::join(states, ";"));
}

/// Collects the rows of one table. Redacted texts are numbered in the order in which they are asked for, so
/// initialisers below have them in that order.
class Table {
 public:
  Table(ScanResultExportSource source, const IDs& selectedIDs, ReportExportPrivacyMode privacyMode)
      : source_(rawValue(source)), selectedIDs_(selectedIDs), texts_(privacyMode) {
    // Stands above the header, which is then the second line.
    if (privacyMode == ReportExportPrivacyMode::redacted) lines_.push_back({"privacy_mode", "redacted"});
    auto& header = lines_.emplace_back();
    for (const Column& column : columns) header.push_back(column.name);
  }

  // `selectedByDefault` comes from the candidate, `selected` from the IDs of the caller, so the
  // two can differ. Columns that aren't named here, such as the insight kind, stay empty.
  void add(const CleanupCandidate& candidate, const ScanReport& report) {
    const auto card = CleanupProofCard::of(candidate);
    add({.recordType = "candidate",
         .section = "cleanup",
         .path = texts_.path(candidate.url.bytes(), "cleanup-candidate"),
         .displayName = texts_.name(candidate.displayName, "cleanup-candidate"),
         .category = std::string(rawValue(candidate.category)),
         .sizeBytes = std::to_string(candidate.sizeBytes),
         .lastModified = dateText(candidate.lastModified),
         .safety = std::string(rawValue(candidate.safety)),
         .selectedByDefault = flag(candidate.isSelectedByDefault),
         .selected = flag(selectedIDs_.contains(candidate.id)),
         .manualReviewRequired = flag(candidate.requiresManualReviewBySource),
         .proofPolicyVersion = card.policyVersion,
         .proofRecommendationState = std::string(rawValue(card.recommendationState)),
         .proofCheckStates = checkStates(card),
         .proofRequiresCleanupRevalidation = flag(card.requiresCleanupTimeRevalidation),
         .sizeBytesIsLowerBound = flag(report.isSizeLowerBound(candidate))});
  }

  void add(const SkippedItem& item, std::string_view section) {
    add({.recordType = "skipped",
         .section = std::string(section),
         .path = texts_.path(item.url.bytes(), "skipped"),
         .reason = texts_.text(item.reason, "skipped-reason")});
  }

  // The folder's item count and truncation have no columns of their own and go into the detail, as
  // in "items=12; truncated=false".
  void add(const StorageMapItem& folder) {
    add({.recordType = "heatmap",
         .section = "heatmap",
         .path = texts_.path(folder.url.bytes(), "heatmap"),
         .displayName = texts_.name(folder.displayName, "heatmap"),
         .sizeBytes = std::to_string(folder.sizeBytes),
         .detail = fmt::format("items={}; truncated={}", folder.itemCount, folder.isTruncated)});
  }

  void add(const std::vector<FileInsight>& files, std::string_view section) {
    for (const FileInsight& file : files) add(rowOf(file, section));
  }

  // The id is asked for once, before the files, and repeated in each row, so that the rows of a
  // group can be put together again.
  void add(const DuplicateFileGroup& group) {
    const std::string id = texts_.id(group.id, "duplicate-group");
    for (const FileInsight& file : group.files) {
      Row row = rowOf(file, "duplicates");
      row.duplicateGroupID = id;
      // Compares addresses, not contents, so the loop must go over references to the group's own
      // files; a copy would never match the keeper.
      row.duplicateRole = &file == group.keeper() ? "keeper" : "duplicate";
      add(std::move(row));
    }
  }

  // Packs the readings into one detail field. Only the temperature detail goes through `texts_`;
  // the rest reads the same in a redacted export. The time of capture also fills lastModified.
  void add(const SystemResourceSnapshot& snapshot) {
    const std::string detail = fmt::format(
        "captured_at={}; physical_memory_bytes={}; used_memory_bytes={}; free_memory_bytes={}; "
        "memory_pressure={}; cpu_load_average={}; normalized_cpu_load={}; processor_count={}; "
        "active_processor_count={}; thermal_state={}; uptime_seconds={}; temperature_detail={}",
        snapshot.capturedAt.isoText(), snapshot.physicalMemoryBytes, snapshot.usedMemoryBytes,
        snapshot.freeMemoryBytes(), snapshot.memoryPressure, decimalText(snapshot.cpuLoadAverage),
        decimalText(snapshot.normalizedCPULoad), snapshot.processorCount, snapshot.activeProcessorCount,
        snapshot.thermalState, decimalText(snapshot.uptime),
        texts_.text(snapshot.temperatureDetail, "temperature-detail"));
    add({.recordType = "system_snapshot",
         .section = "system",
         .displayName = "System Snapshot",
         .lastModified = snapshot.capturedAt.isoText(),
         .detail = detail});
  }

  std::string text() const { return csvTable(lines_); }

 private:
  // The section does three jobs: it fills its column, labels the path and the name, and with
  // "-detail" added labels the detail, as in "largeFiles-detail".
  Row rowOf(const FileInsight& file, std::string_view section) {
    return {.recordType = "file",
            .section = std::string(section),
            .path = texts_.path(file.url.bytes(), section),
            .displayName = texts_.name(file.displayName, section),
            .insightKind = std::string(rawValue(file.kind)),
            .sizeBytes = std::to_string(file.sizeBytes),
            .lastModified = dateText(file.lastModified),
            .safety = std::string(rawValue(file.safety)),
            .selected = flag(selectedIDs_.contains(file.id)),
            .detail = texts_.text(file.detail, std::string(section) + "-detail")};
  }

  void add(Row row) {
    row.exportKind = source_;
    auto& line = lines_.emplace_back();
    // Moving works as long as no two columns name the same member; the second would find it
    // already moved from.
    for (const Column& column : columns) line.push_back(std::move(row.*column.cell));
  }

  const std::string source_;
  // A reference, so the caller's set must outlive the table.
  const IDs& selectedIDs_;
  ExportTexts texts_;
  std::vector<std::vector<std::string>> lines_;
};

}  // namespace

// Candidates come first, then what was skipped, each in the order of the report.
std::string cleanupTable(const ScanReport& report, const IDs& selectedIDs,
                         ReportExportPrivacyMode privacyMode) {
  Table table(ScanResultExportSource::cleanup, selectedIDs, privacyMode);
  for (const CleanupCandidate& candidate : report.candidates) table.add(candidate, report);
  for (const SkippedItem& item : report.skippedItems) table.add(item, "cleanup");
  return table.text();
}

// A file that is in more than one list, say among the large files and the downloads, gets a row
// for each, told apart by the section.
std::string insightsTable(const MacStorageInsightReport& report, const IDs& selectedIDs,
                          ReportExportPrivacyMode privacyMode) {
  Table table(ScanResultExportSource::macInsights, selectedIDs, privacyMode);
  for (const StorageMapItem& folder : report.heatmapItems) table.add(folder);
  table.add(report.largeFiles, "largeFiles");
  table.add(report.downloadFiles, "downloads");
  for (const DuplicateFileGroup& group : report.duplicateGroups) table.add(group);
  table.add(report.securityFindings, "security");
  table.add(report.systemSnapshot);
  for (const SkippedItem& item : report.skippedItems) table.add(item, "skipped");
  return table.text();
}
