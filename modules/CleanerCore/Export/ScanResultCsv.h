/*
 * Each function gives a finished table as text, with the header in the first line, or in the
 * second when redacted.
 */
#pragma once

#include "CleanerCore/Export/ScanResultExporter.h"

// The CSV tables of `ScanResultExporter`.

std::string cleanupTable(const ScanReport& report, const ScanResultExporter::IDs& selectedIDs,
                         ReportExportPrivacyMode privacyMode);
std::string insightsTable(const MacStorageInsightReport& report, const ScanResultExporter::IDs& selectedIDs,
                          ReportExportPrivacyMode privacyMode);
