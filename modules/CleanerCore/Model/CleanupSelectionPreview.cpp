#include "CleanerCore/Model/CleanupSelectionPreview.h"

#include <algorithm>
#include <map>

#include "foundation/Numbers.h"

CleanupSafetyBreakdown CleanupSafetyBreakdown::of(const std::vector<const CleanupCandidate*>& candidates) {
  const auto countOf = [&](CleanupSafety safety) {
    return std::ranges::count(candidates, safety, &CleanupCandidate::safety);
  };
  using enum CleanupSafety;
  return {countOf(safe), countOf(caution), countOf(manualReview)};
}

CleanupSelectionPreview CleanupSelectionPreview::of(const std::vector<const CleanupCandidate*>& candidates) {
  // By name, so that categories of one size stand in the order of their names.
  std::map<std::string_view, CleanupPreviewCategorySummary> summaries;
  for (const CleanupCandidate* candidate : candidates) {
    auto& summary = summaries[rawValue(candidate->category)];
    summary.category = candidate->category;
    ++summary.count;
    summary.bytes = saturatingSum(summary.bytes, candidate->sizeBytes);
  }

  CleanupSelectionPreview preview;
  preview.count = std::ssize(candidates);
  preview.bytes = saturatingTotal(candidates, &CleanupCandidate::sizeBytes);
  preview.safetyBreakdown = CleanupSafetyBreakdown::of(candidates);
  for (const auto& [name, summary] : summaries) preview.categorySummaries.push_back(summary);
  std::ranges::stable_sort(preview.categorySummaries, std::greater(), &CleanupPreviewCategorySummary::bytes);
  return preview;
}
