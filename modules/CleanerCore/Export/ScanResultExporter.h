#pragma once

#include "CleanerCore/Export/ScanResultExportFormat.h"
#include "CleanerCore/Export/ScanResultExportSource.h"
#include "CleanerCore/Insights/MacStorageInsightReport.h"
#include "CleanerCore/Model/ReportExportPrivacyMode.h"
#include "CleanerCore/Model/ScanReport.h"
#include "foundation/FileError.h"

/// Turns what a scan found into a file to keep or to pass on: a JSON document with a summary, or a CSV table
/// with a line for each item.
///
/// Everything found is written, and `selectedIDs` only says which of it the user had selected. The backups
/// and updates of phones and tablets are never written. A redacted export has tokens in the place of all
/// paths, names and texts that may hold some; equal ones get equal tokens.
class ScanResultExporter {
 public:
  using IDs = std::set<std::string>;

  /// "tidewell-cleanup-redacted-20250304-050607.csv"
  static std::string fileName(ScanResultExportSource source, Date exportedAt, ScanResultExportFormat format,
                              ReportExportPrivacyMode privacyMode);

  /// The content of the file. `candidatesMayBeIncomplete` when something was still being looked for.
  static std::string exportCleanupScan(const ScanReport& report, const IDs& selectedIDs,
                                       ScanResultExportFormat format, ReportExportPrivacyMode privacyMode,
                                       bool candidatesMayBeIncomplete, Date exportedAt);
  /// Fails only when the snapshot holds a number that is none.
  static std::expected<std::string, JsonError> exportInsights(const MacStorageInsightReport& report,
                                                              const IDs& selectedIDs,
                                                              ScanResultExportFormat format,
                                                              ReportExportPrivacyMode privacyMode,
                                                              Date exportedAt);

  // These write the same to `url`, in place of the file that may be there, whole or not at all.

  static std::expected<void, FileError> writeCleanupScanExport(
      const ScanReport& report, const IDs& selectedIDs, ScanResultExportFormat format,
      ReportExportPrivacyMode privacyMode, bool candidatesMayBeIncomplete, const Path& url, Date exportedAt);
  static std::expected<void, FileError> writeInsightsExport(const MacStorageInsightReport& report,
                                                            const IDs& selectedIDs,
                                                            ScanResultExportFormat format,
                                                            ReportExportPrivacyMode privacyMode,
                                                            const Path& url, Date exportedAt);
};
