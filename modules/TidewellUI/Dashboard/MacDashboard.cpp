#include "TidewellUI/Dashboard/MacDashboard.h"

#include "TidewellUI/Dashboard/MacCheckHistory.h"
#include "TidewellUI/Session/StoragePermissionAdvisor.h"

std::shared_ptr<const MacCheckFindings> MacDashboard::findings() {
  const auto sort = [](const CleanupReport& report, const InsightReport& insights,
                       MacAppCacheLookState look) {
    return std::make_shared<const MacCheckFindings>(report, insights.get(), look);
  };
  return findings_.of(sort, *models.cleanerViewModel->report, *models.insightsViewModel->report,
                      *models.cleanerViewModel->appCacheLookState);
}

std::shared_ptr<const std::vector<SkippedItem>> MacDashboard::skippedItems() {
  const auto join = [](const CleanupReport& report, const InsightReport& insights) {
    std::vector<SkippedItem> items = report->skippedItems;
    items.insert(items.end(), insights->skippedItems.begin(), insights->skippedItems.end());
    return std::make_shared<const std::vector<SkippedItem>>(
        StoragePermissionAdvisor::uniqueBlockedItems(items));
  };
  return skippedItems_.of(join, *models.cleanerViewModel->report, *models.insightsViewModel->report);
}

std::int64_t MacDashboard::permissionSkipCount() {
  const auto count = [](const SkippedItems& items) {
    return std::ssize(StoragePermissionAdvisor::permissionBlockedItems(*items));
  };
  return permissionSkipCount_.of(count, skippedItems());
}

const CleanupAuditChainReport& MacDashboard::historyChain() {
  return historyChain_.of(CleanupAuditChainReport::verifying, *models.history->entries);
}

std::optional<Date> MacDashboard::lastActivityDate() {
  std::optional<Date> latest;
  // A clock that was wrong for a day would else be right for years.
  const auto consider = [&, now = Date::now()](std::optional<Date> date) {
    if (date <= now) latest = std::max(latest, date);
  };
  consider(MacCheckHistory::load().date);
  const ScanReport& report = **models.cleanerViewModel->report;
  if (report.hasCompletedScan) consider(report.scannedAt);
  for (const CleanupAuditEntry& entry : *models.history->entries)
    if (!entry.trigger) consider(entry.occurredAt);
  return latest;
}
