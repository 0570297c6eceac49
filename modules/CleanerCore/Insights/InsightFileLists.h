#pragma once

#include "CleanerCore/Insights/MacStorageInsightReport.h"

/// The files of a report that people look through, each in the first list that it belongs to. The report has
/// to outlive them.
struct InsightFileLists {
  std::vector<const FileInsight*> installers = {};
  std::vector<const FileInsight*> downloads = {};
  std::vector<const FileInsight*> largeFiles = {};

  static InsightFileLists of(const MacStorageInsightReport& report);
};
