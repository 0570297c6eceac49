/*
 * Picks the writer for the format and gives back the text, or passes it on to files::write().
 * Cleanup scans first lose whatever lies in a device file root, while insights go out as they are.
 * Only the JSON of the insights can fail to be put into text, so exportInsights() can return an
 * error where exportCleanupScan() returns a plain string.
 */
#include "CleanerCore/Export/ScanResultExporter.h"

#include <fmt/format.h>

#include "CleanerCore/Export/ScanResultCsv.h"
#include "CleanerCore/Export/ScanResultJson.h"
#include "CleanerCore/Scan/DeviceFileRootMatch.h"
#include "foundation/Files.h"

namespace {

// Slashes come out as \/, which a JSON parser reads as the same text.
constexpr JsonStyle documentStyle = {.pretty = true, .escapesSlash = true};

// Works on copies and leaves the caller's report alone. Skipped items are filtered as well, or the
// export would still name paths inside those roots.
ScanReport withoutDeviceFiles(const ScanReport& report) {
  std::vector<CleanupCandidate> candidates = report.candidates;
  std::erase_if(candidates, DeviceFileRootMatch::isDeviceFileCandidate);
  std::vector<SkippedItem> skippedItems = report.skippedItems;
  std::erase_if(skippedItems, [](const SkippedItem& item) {
    return DeviceFileRootMatch::isInsideDeviceFileRoot(item.url);
  });
  return report.replacingCandidates(std::move(candidates), std::move(skippedItems));
}

}  // namespace

std::string ScanResultExporter::fileName(ScanResultExportSource source, Date exportedAt,
                                         ScanResultExportFormat format, ReportExportPrivacyMode privacyMode) {
  const bool isRedacted = privacyMode == ReportExportPrivacyMode::redacted;
  return fmt::format("tidewell-{}{}-{}.{}", rawValue(source), isRedacted ? "-redacted" : "",
                     exportedAt.fileStamp(), rawValue(format));
}

std::string ScanResultExporter::exportCleanupScan(const ScanReport& report, const IDs& selectedIDs,
                                                  ScanResultExportFormat format,
                                                  ReportExportPrivacyMode privacyMode,
                                                  bool candidatesMayBeIncomplete, Date exportedAt) {
  // Done before the format is chosen, so that JSON and CSV start from the same items.
  const ScanReport exported = withoutDeviceFiles(report);
  // The CSV has no place for candidatesMayBeIncomplete or the export date; only the JSON gets
  // them.
  if (format == ScanResultExportFormat::csv) return cleanupTable(exported, selectedIDs, privacyMode);
  // There is no fraction in it, the one thing that can't always be written.
  return cleanupDocument(exported, selectedIDs, privacyMode, candidatesMayBeIncomplete, exportedAt)
      .write(documentStyle)
      .value();
}

std::expected<std::string, JsonError> ScanResultExporter::exportInsights(
    const MacStorageInsightReport& report, const IDs& selectedIDs, ScanResultExportFormat format,
    ReportExportPrivacyMode privacyMode, Date exportedAt) {
  if (format == ScanResultExportFormat::csv) return insightsTable(report, selectedIDs, privacyMode);
  return insightsDocument(report, selectedIDs, privacyMode, exportedAt).write(documentStyle);
}

std::expected<void, FileError> ScanResultExporter::writeCleanupScanExport(
    const ScanReport& report, const IDs& selectedIDs, ScanResultExportFormat format,
    ReportExportPrivacyMode privacyMode, bool candidatesMayBeIncomplete, const Path& url, Date exportedAt) {
  return files::write(url, exportCleanupScan(report, selectedIDs, format, privacyMode,
                                             candidatesMayBeIncomplete, exportedAt));
}

std::expected<void, FileError> ScanResultExporter::writeInsightsExport(const MacStorageInsightReport& report,
                                                                       const IDs& selectedIDs,
                                                                       ScanResultExportFormat format,
                                                                       ReportExportPrivacyMode privacyMode,
                                                                       const Path& url, Date exportedAt) {
  const auto content = exportInsights(report, selectedIDs, format, privacyMode, exportedAt);
  // The result type knows only file errors, so a report that JSON can't express comes back as EDOM
  // with the target path. Nothing has been written by then, and a file already at `url` stays as
  // it was.
  if (!content) return std::unexpected(FileError{EDOM, url});
  return files::write(url, *content);
}
