/*
 * Declares one builder for each kind of report; both take the time of export from the caller and
 * return the document without writing it.
 */
#pragma once

#include "CleanerCore/Export/ScanResultExporter.h"

// The JSON documents of `ScanResultExporter`.

Json cleanupDocument(const ScanReport& report, const ScanResultExporter::IDs& selectedIDs,
                     ReportExportPrivacyMode privacyMode, bool candidatesMayBeIncomplete, Date exportedAt);
Json insightsDocument(const MacStorageInsightReport& report, const ScanResultExporter::IDs& selectedIDs,
                      ReportExportPrivacyMode privacyMode, Date exportedAt);
