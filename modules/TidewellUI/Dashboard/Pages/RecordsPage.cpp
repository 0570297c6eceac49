#include "TidewellUI/Dashboard/Pages/RecordsPage.h"

#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Records/MacRecordsExportSheet.h"
#include "TidewellUI/Records/MacRecordsView.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/CleanupHistory.h"
#include "views/Views.h"

namespace {

View exportSheet(MacDashboard& dashboard, const TidewellCopy& copy) {
  const auto close = [state = dashboard.state] { state->isShowingRecordsExportSheet = false; };
  return MacRecordsExportSheet{.availableTargets = dashboard.exports.targets(),
                               .copy = copy,
                               .onExport =
                                   [close, &dashboard](const MacRecordsExport& chosen) {
                                     close();
                                     dashboard.exports.run(chosen);
                                   },
                               .onCancel = close};
}

}  // namespace

View RecordsPage::body(ViewContext& context) const {
  const auto& models = dashboard->models;
  const auto& state = dashboard->state;
  context.observe(*models.history);
  context.observe(*models.cleanerViewModel);
  context.observe(*models.insightsViewModel);
  context.observe(*state);
  return MacRecordsView{.text = MacRecordsScreenText::of({.entries = *models.history->entries,
                                                          .chain = dashboard->historyChain(),
                                                          .now = Date::now(),
                                                          .isLoading = !*models.history->isLoaded,
                                                          .isDamaged = *models.history->isDamaged,
                                                          .selection = *state->recordsCalendarSelection,
                                                          .skippedItems = dashboard->skippedItems()},
                                                         copy),
                        .isExportEnabled = !dashboard->exports.targets().empty(),
                        .selection = stateBinding(state, &MacDashboardState::recordsCalendarSelection),
                        .expandedEntryIDs = stateBinding(state, &MacDashboardState::expandedAuditEntryIDs),
                        .copy = copy,
                        .onExport = [state] { state->isShowingRecordsExportSheet = true; }}
         | onAppear([&models] { models.history->load(); })
         | sheet(when(*state->isShowingRecordsExportSheet, [&] { return exportSheet(*dashboard, copy); }));
}
