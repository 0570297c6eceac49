#include "TidewellUI/Dashboard/MacRecordsExports.h"

#include <algorithm>

#include "CleanerCore/Export/CleanupAuditExporter.h"
#include "CleanerCore/Export/ScanResultExporter.h"
#include "TidewellUI/Session/StoredCopy.h"
#include "desktop/FileManager.h"
#include "desktop/FilePanels.h"

std::vector<MacRecordsExportTarget> MacRecordsExports::targets() const {
  const CleanerViewModel& cleaner = *models_.cleanerViewModel;
  const MacInsightsViewModel& insights = *models_.insightsViewModel;
  const auto isDone = [](const auto& model) {
    using Phase = std::remove_cvref_t<decltype(*model.phase)>;
    return !model.isBusy() && (*model.phase == Phase::ready || *model.phase == Phase::finished);
  };
  std::vector<MacRecordsExportTarget> targets;
  if (!cleaner.auditEntries->empty()) targets.push_back(MacRecordsExportTarget::cleanupHistory);
  if (isDone(cleaner)) targets.push_back(MacRecordsExportTarget::cleanupScan);
  if (isDone(insights)) targets.push_back(MacRecordsExportTarget::insightScan);
  return targets;
}

void MacRecordsExports::run(MacRecordsExport chosen) const {
  const std::vector<MacRecordsExportTarget> possible = targets();
  if (std::ranges::find(possible, chosen.target) == possible.end()) return;
  const TidewellCopy copy = storedCopy(Settings::standard());
  const bool isHistory = chosen.target == MacRecordsExportTarget::cleanupHistory;
  const auto file = SavePanel{.message = isHistory ? copy.cleanupHistoryExportPanelMessage()
                                                   : copy.scanExportPanelMessage(),
                              .suggestedName = fileName(chosen),
                              .extension = std::string(rawValue(chosen.format))}
                        .choose();
  if (!file) return;
  if (const auto written = write(chosen, *file); !written) {
    const std::string reason = written.error().message();
    state_->finderRevealAlert = FinderRevealAlert{
        .title = copy.exportFailedTitle(),
        .message = isHistory ? copy.cleanupHistorySaveFailed(reason) : copy.scanExportFailed(reason)};
    return;
  }
  FileManager::select({*file});
}

std::string MacRecordsExports::fileName(const MacRecordsExport& chosen) const {
  const auto& [target, format, privacyMode] = chosen;
  switch (target) {
    case MacRecordsExportTarget::cleanupHistory:
      return CleanupAuditExporter::fileName(Date::now(), format, privacyMode);
    case MacRecordsExportTarget::cleanupScan:
      return ScanResultExporter::fileName(ScanResultExportSource::cleanup,
                                          (*models_.cleanerViewModel->report)->scannedAt, format,
                                          privacyMode);
    case MacRecordsExportTarget::insightScan:
      return ScanResultExporter::fileName(ScanResultExportSource::macInsights,
                                          (*models_.insightsViewModel->report)->scannedAt, format,
                                          privacyMode);
  }
  return {};
}

std::expected<void, FileError> MacRecordsExports::write(const MacRecordsExport& chosen,
                                                        const Path& file) const {
  const auto& [target, format, privacyMode] = chosen;
  const CleanerViewModel& cleaner = *models_.cleanerViewModel;
  switch (target) {
    case MacRecordsExportTarget::cleanupHistory:
      return CleanupAuditExporter::write(*cleaner.auditEntries, format, privacyMode, file, Date::now());
    case MacRecordsExportTarget::cleanupScan:
      return ScanResultExporter::writeCleanupScanExport(
          **cleaner.report, *cleaner.selectedIDs, format, privacyMode,
          *cleaner.appCacheLookState != MacAppCacheLookState::looked, file, Date::now());
    case MacRecordsExportTarget::insightScan:
      return ScanResultExporter::writeInsightsExport(**models_.insightsViewModel->report, {}, format,
                                                     privacyMode, file, Date::now());
  }
  return {};
}
