#include "TidewellUI/Insights/MacInsightsViewModel.h"

#include "TidewellUI/Session/ScopedFolderAccess.h"

namespace {

struct Scanned {
  MacStorageInsightReport report;
  std::vector<SkippedItem> refused;
};

}  // namespace

MacInsightsViewModel::MacInsightsViewModel(MacAutoCleanRunGuard guard) : runGuard(std::move(guard)) {
  report = std::make_shared<const MacStorageInsightReport>(MacStorageInsightReport::empty());
}

void MacInsightsViewModel::startScan(std::optional<ResolvedHomeAccessBookmark> homeAccess) {
  if (*phase == Phase::cleaning || *phase == Phase::restoring) return;
  phase = Phase::scanning;
  lastScanWasCancelled = false;
  noticeMessage = std::nullopt;
  errorMessage = std::nullopt;
  const Path home = homeAccess ? homeAccess->effectiveHomeDirectory : HostFolders().home();
  scanning_.start(
      [home, homeAccess] {
        const ScopedFolderAccess access({}, homeAccess);
        return Scanned{MacStorageInsightScanner(home).scan(), access.refused()};
      },
      [this](Scanned found) {
        report = std::make_shared<const MacStorageInsightReport>(std::move(found.report));
        if (!found.refused.empty()) errorMessage = found.refused.front().reason;
        phase = Phase::ready;
      });
}

void MacInsightsViewModel::cancelScan() {
  if (*phase != Phase::scanning) return;
  scanning_.cancel();
  lastScanWasCancelled = true;
  phase = (*report)->heatmapItems.empty() ? Phase::idle : Phase::ready;
}

void MacInsightsViewModel::reset() {
  scanning_.cancel();
  phase = Phase::idle;
  lastScanWasCancelled = false;
  noticeMessage = std::nullopt;
  errorMessage = std::nullopt;
  report = std::make_shared<const MacStorageInsightReport>(MacStorageInsightReport::empty());
}
