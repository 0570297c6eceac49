#include "TidewellUI/Dashboard/Pages/RecordsPage.h"

#include "TidewellUI/Records/MacRecordsView.h"
#include "TidewellUI/Session/StoragePermissionAdvisor.h"
#include "views/Views.h"

namespace {

/// What either half of the last check left alone, each place once.
std::vector<SkippedItem> skippedItems(const MacCleanerDashboardDependencies& models) {
  std::vector<SkippedItem> items = (*models.cleanerViewModel->report)->skippedItems;
  if (const auto& insights = *models.insightsViewModel->report)
    items.insert(items.end(), insights->skippedItems.begin(), insights->skippedItems.end());
  return StoragePermissionAdvisor::uniqueBlockedItems(items);
}

View exportSheet(MacDashboard& dashboard, const TidewellCopy& copy) {
  const auto close = [state = dashboard.state] { state->isShowingRecordsExportSheet = false; };
  return MacRecordsExportSheet{.availableTargets = dashboard.exports.targets(),
                               .copy = copy,
                               .onExport =
                                   [close, exports = dashboard.exports](MacRecordsExport chosen) {
                                     close();
                                     // The panel for the file comes up once the sheet has gone.
                                     MainQueue::post([=] { exports.run(chosen); });
                                   },
                               .onCancel = close};
}

}  // namespace

View RecordsPage::body(ViewContext& context) const {
  const CleanerViewModel& cleaner = *dashboard->models.cleanerViewModel;
  context.observe(cleaner);
  context.observe(*dashboard->models.insightsViewModel);
  context.observe(*dashboard->state);
  const auto& state = dashboard->state;
  return MacRecordsView{
             .text = MacRecordsScreenText::of({.entries = *cleaner.auditEntries,
                                               .isLoading = !*cleaner.isAuditLogLoaded,
                                               .selection = *state->recordsCalendarSelection,
                                               .skippedItems = skippedItems(dashboard->models)},
                                              copy),
             .isExportEnabled = !dashboard->exports.targets().empty(),
             .selection = {[state] { return *state->recordsCalendarSelection; },
                           [state](auto selection) { state->recordsCalendarSelection = selection; }},
             .expandedEntryIDs = {
                 [state] { return *state->expandedAuditEntryIDs; },
                 [state](std::set<Uuid> ids) { state->expandedAuditEntryIDs = std::move(ids); }},
             .copy = copy,
             .onExport = [state] { state->isShowingRecordsExportSheet = true; }}
         | sheet(when(*state->isShowingRecordsExportSheet, [&] { return exportSheet(*dashboard, copy); }));
}
