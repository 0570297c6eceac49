#pragma once

#include "CleanerCore/Model/ScanReport.h"

/// What a list of candidates shows of a report. The selection and all sums are about the whole report.
struct CandidateFilter {
  std::string searchText = {};
  std::optional<CleanupCategory> category = {};
  std::optional<CleanupSafety> safety = {};

  /// The filter for another report: it no longer asks for what that hasn't got at all.
  CandidateFilter pruned(const ScanReport& report) const;

  bool operator==(const CandidateFilter&) const = default;
};

/// How much there is of one category.
struct CleanupCategorySummary {
  CleanupCategory category = {};
  std::int64_t bytes = 0;

  /// One for each category that occurs, the largest first.
  static std::vector<CleanupCategorySummary> of(const ScanReport& report);

  bool operator==(const CleanupCategorySummary&) const = default;
};
