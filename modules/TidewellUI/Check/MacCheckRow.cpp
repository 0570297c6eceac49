#include "TidewellUI/Check/MacCheckRow.h"

#include "CleanerCore/Insights/FreedBytes.h"
#include "CleanerCore/Insights/InsightFileLists.h"

std::vector<MacCheckRow> MacCheckRow::insightRows(const MacStorageInsightReport* report) {
  std::vector<MacCheckRow> rows;
  if (!report || !report->hasCompletedScan) return rows;

  const auto add = [&](MacInsightFileSection section, const std::vector<const FileInsight*>& files,
                       MacInsightResultList list) {
    if (files.empty()) return;
    const bool isWhole = !report->mayBeIncomplete(list);
    rows.push_back(
        {section, FreedBytes::of(files), isWhole ? MacCheckBound::exact : MacCheckBound::lowerBound});
  };
  const InsightFileLists lists = InsightFileLists::of(*report);
  add(MacInsightFileSection::largeFiles, lists.largeFiles, MacInsightResultList::largeFiles);
  add(MacInsightFileSection::downloads, lists.downloads, MacInsightResultList::downloadFiles);
  add(MacInsightFileSection::security, lists.installers, MacInsightResultList::securityFindings);
  // Copies can share their blocks, so nobody knows before how much removing them frees.
  if (const std::int64_t bytes = report->reclaimableDuplicateBytes(); bytes > 0)
    rows.push_back({MacInsightFileSection::duplicates, bytes, MacCheckBound::upperBound});
  return rows;
}
