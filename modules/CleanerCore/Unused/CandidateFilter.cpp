/*
 * Fits a list's filter to a new report and adds up a report's bytes by category.
 */
#include "CleanerCore/Unused/CandidateFilter.h"

#include <algorithm>
#include <map>

CandidateFilter CandidateFilter::pruned(const ScanReport& report) const {
  // An empty report clears the search text as well; below, only a category or safety that no
  // candidate has is dropped.
  if (report.candidates.empty()) return {};
  const auto occurs = [&](const auto& wanted, auto member) {
    return std::ranges::find(report.candidates, *wanted, member) != report.candidates.end();
  };
  CandidateFilter filter = *this;
  if (category && !occurs(category, &CleanupCandidate::category)) filter.category = std::nullopt;
  if (safety && !occurs(safety, &CleanupCandidate::safety)) filter.safety = std::nullopt;
  return filter;
}

std::vector<CleanupCategorySummary> CleanupCategorySummary::of(const ScanReport& report) {
  std::map<CleanupCategory, std::int64_t> totals;
  for (const CleanupCandidate& candidate : report.candidates) {
    std::int64_t& total = totals[candidate.category];
    total = saturatingSum(total, candidate.sizeBytes);
  }
  std::vector<CleanupCategorySummary> summaries;
  for (const auto& [category, bytes] : totals) summaries.push_back({category, bytes});
  // The map yields categories in their enum order and the sort is stable, so equal totals keep
  // that order.
  std::ranges::stable_sort(summaries, std::greater(), &CleanupCategorySummary::bytes);
  return summaries;
}
