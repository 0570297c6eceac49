#pragma once

#include "CleanerCore/Insights/MacStorageInsightReport.h"

/// The files of a report that people look through, each in the first list that it belongs to.
struct InsightFileLists {
  std::vector<FileInsight> installers = {};
  std::vector<FileInsight> downloads = {};
  std::vector<FileInsight> largeFiles = {};

  static InsightFileLists of(const MacStorageInsightReport& report);
};
