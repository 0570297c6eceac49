#pragma once

#include "CleanerCore/Export/ScanResultExportFormat.h"
#include "CleanerCore/History/CleanupAuditEntry.h"
#include "CleanerCore/Model/ReportExportPrivacyMode.h"
#include "foundation/FileError.h"

/// Turns the history of cleanups into a file to keep or to pass on: a JSON document with a summary, or a
/// CSV table with a line for each entry, newest first.
///
/// A redacted export has tokens in the place of all paths, names and failure reasons. Equal ones get equal
/// tokens, so they can still be told apart.
class CleanupAuditExporter {
 public:
  /// "tidewell-cleanup-history-redacted-20250304-050607.csv"
  static std::string fileName(Date exportedAt, ScanResultExportFormat format,
                              ReportExportPrivacyMode privacyMode);

  /// The content of the file. Entries of one moment keep their order.
  static std::string exportEntries(std::vector<CleanupAuditEntry> entries, ScanResultExportFormat format,
                                   ReportExportPrivacyMode privacyMode, Date exportedAt);

  /// Writes it to `url`, in place of the file that may be there, whole or not at all.
  static std::expected<void, FileError> write(std::vector<CleanupAuditEntry> entries,
                                              ScanResultExportFormat format,
                                              ReportExportPrivacyMode privacyMode, const Path& url,
                                              Date exportedAt);
};
