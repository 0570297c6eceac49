#include "TidewellUI/Check/MacCheckRow.h"

#include "CleanerCore/Insights/FreedBytes.h"
#include "CleanerCore/Insights/InsightFileLists.h"

std::vector<MacCheckRow> MacCheckRow::insightRows(const MacStorageInsightReport* report) {
  using enum MacInsightFileSection;
  if (!report) return {};
  if (!report->hasCompletedScan) return {{largeFiles}, {downloads}, {security}, {duplicates}};
  std::vector<MacCheckRow> rows;

  const auto add = [&](MacInsightFileSection section, const std::vector<const FileInsight*>& files,
                       MacInsightResultList list) {
    if (files.empty()) return;
    const bool isWhole = !report->mayBeIncomplete(list);
    rows.push_back(
        {section, FreedBytes::of(files), isWhole ? MacCheckBound::exact : MacCheckBound::lowerBound});
  };
  const InsightFileLists lists = InsightFileLists::of(*report);
  add(largeFiles, lists.largeFiles, MacInsightResultList::largeFiles);
  add(downloads, lists.downloads, MacInsightResultList::downloadFiles);
  add(security, lists.installers, MacInsightResultList::securityFindings);
  // Copies can share their blocks, so nobody knows before how much removing them frees.
  if (const std::int64_t bytes = report->reclaimableDuplicateBytes(); bytes > 0)
    rows.push_back({duplicates, bytes, MacCheckBound::upperBound});
  return rows;
}
