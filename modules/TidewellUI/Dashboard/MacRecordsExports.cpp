#include "TidewellUI/Dashboard/MacRecordsExports.h"

#include "CleanerCore/Export/CleanupAuditExporter.h"
#include "CleanerCore/Export/ScanResultExporter.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Records/MacRecordsExportSheet.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/CleanupHistory.h"
#include "TidewellUI/Session/StoredCopy.h"
#include "desktop/FileManager.h"
#include "desktop/FilePanels.h"

namespace {

using Target = MacRecordsExportTarget;
using Written = std::expected<void, FileError>;

/// A file that is asked a place for.
struct NewFile {
  std::string name;
  std::string panelMessage;
  std::string (TidewellCopy::*failureMessage)(std::string_view error) const;
  /// Takes what there is once the user has answered, and gives back how to write it.
  std::function<std::function<Written(const Path&)>()> content;
};

/// A report of a scan that has ended, while nothing changes it.
bool hasReport(const ManualCleanupModel& model) {
  using Phase = ManualCleanupModel::Phase;
  return (*model.phase == Phase::ready || *model.phase == Phase::finished) && !model.isBusy();
}

bool isThere(Target target, const MacCleanerDashboardDependencies& models) {
  switch (target) {
    case Target::cleanupHistory:
      return !models.history->entries->empty();
    case Target::cleanupScan:
      return hasReport(*models.cleanerViewModel);
    case Target::insightScan:
      return hasReport(*models.insightsViewModel);
  }
  return false;
}

NewFile newFile(const MacRecordsExport& wanted, const MacCleanerDashboardDependencies& models,
                const TidewellCopy& copy) {
  const auto [target, format, privacy] = wanted;
  if (target == Target::cleanupHistory)
    return {.name = CleanupAuditExporter::fileName(Date::now(), format, privacy),
            .panelMessage = copy.cleanupHistoryExportPanelMessage(),
            .failureMessage = &TidewellCopy::cleanupHistorySaveFailed,
            .content = [=] {
              return [=, entries = *models.history->entries](const Path& url) {
                return CleanupAuditExporter::write(entries, format, privacy, url, Date::now());
              };
            }};

  NewFile file = {.panelMessage = copy.scanExportPanelMessage(),
                  .failureMessage = &TidewellCopy::scanExportFailed};
  if (target == Target::cleanupScan) {
    file.name = ScanResultExporter::fileName(ScanResultExportSource::cleanup,
                                             (*models.cleanerViewModel->report)->scannedAt, format, privacy);
    file.content = [=, cleaner = models.cleanerViewModel] {
      const bool mayBeIncomplete = *cleaner->appCacheLookState != MacAppCacheLookState::looked;
      return [=, report = *cleaner->report, selected = *cleaner->selectedIDs](const Path& url) {
        return ScanResultExporter::writeCleanupScanExport(*report, selected, format, privacy, mayBeIncomplete,
                                                          url, Date::now());
      };
    };
  } else {
    file.name = ScanResultExporter::fileName(ScanResultExportSource::macInsights,
                                             (*models.insightsViewModel->report)->scannedAt, format, privacy);
    file.content = [=, insights = models.insightsViewModel] {
      return [=, report = *insights->report, selected = *insights->selectedIDs](const Path& url) {
        return ScanResultExporter::writeInsightsExport(*report, selected, format, privacy, url, Date::now());
      };
    };
  }
  return file;
}

Task save(MacRecordsExport wanted, MacCleanerDashboardDependencies models,
          std::shared_ptr<MacDashboardState> state) {
  if (!isThere(wanted.target, models)) co_return;
  const TidewellCopy copy = storedCopy(Settings::standard());
  const NewFile file = newFile(wanted, models, copy);
  const auto url = SavePanel{.message = file.panelMessage,
                             .suggestedName = file.name,
                             .extension = std::string(rawValue(wanted.format))}
                       .choose();
  if (!url) co_return;
  const auto writing = Task::detached(TaskPriority::userInitiated,
                                      [write = file.content(), url = *url] { return write(url); });
  if (const Written written = co_await writing) {
    FileManager::select({*url});
  } else {
    state->finderRevealAlert = FinderRevealAlert{
        .title = copy.exportFailedTitle(), .message = (copy.*file.failureMessage)(written.error().message())};
  }
}

}  // namespace

std::vector<MacRecordsExportTarget> MacRecordsExports::targets() const {
  std::vector<Target> targets;
  for (const Target target : {Target::cleanupHistory, Target::cleanupScan, Target::insightScan})
    if (isThere(target, models_)) targets.push_back(target);
  return targets;
}

void MacRecordsExports::run(const MacRecordsExport& chosen) const {
  save(chosen, models_, state_);
}
