#include "TidewellUI/Dashboard/Pages/TrashPage.h"

#include "TidewellUI/AutoClean/MacAutoCleanSettingsModel.h"
#include "TidewellUI/Dashboard/OutcomeNews.h"
#include "TidewellUI/Dashboard/Pages/RevealNotice.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Insights/MacInsightsViewModel.h"
#include "TidewellUI/Page/MacCheckBackButton.h"
#include "TidewellUI/Page/PageScroll.h"
#include "TidewellUI/Session/Choosing.h"
#include "TidewellUI/Session/CleanerViewModel.h"
#include "TidewellUI/Session/LatestOutcome.h"
#include "TidewellUI/Session/OngoingFileWork.h"
#include "TidewellUI/Trash/MacTrashModel.h"
#include "TidewellUI/Trash/MacTrashScreen.h"
#include "TidewellUI/Trash/MacTrashTexts.h"
#include "TidewellUI/Wording/MacCheckDetailPage.h"
#include "views/Views.h"

namespace {

std::vector<std::string> statusLines(const MacDashboard& dashboard, const LatestOutcome::Outcome& outcome,
                                     const TidewellCopy& copy) {
  std::vector<std::string> lines = trashNews(outcome, copy);
  const MacTrashModel& trash = *dashboard.models.trash;
  if (*trash.isLedgerUnreadable && trash.movedByYou->kind == MacTrashSizeState::measured)
    lines.push_back(unreadableLedgerText(ManualTrashLedgerStore::standard()->file(), copy));
  return lines;
}

/// What keeps the selected rows from being put back.
std::optional<FileWork> undoObstacle(const OngoingFileWork& ongoingWork) {
  // What is on its way may be what is selected.
  if (ongoingWork.isGoingOn(FileWork::restore)) return FileWork::restore;
  return ongoingWork.obstacle(FileWork::restore);
}

void restoreSelection(MacDashboard& dashboard) {
  if (undoObstacle(*dashboard.models.ongoingWork)) return;
  const std::shared_ptr<const MacTrashListProjection> list = *dashboard.models.trash->list;
  MacTrashBatch::Items fromCleanup = {.list = list}, fromInsights = {.list = list};
  for (const MacTrashListRow& row : list->thisRunRows)
    if (dashboard.state->trashSelectedRowIDs->contains(row.id))
      (row.origin == MacTrashMoveOrigin::cleanup ? fromCleanup : fromInsights).items.push_back(&row.item);
  dashboard.models.cleanerViewModel->restore(std::move(fromCleanup));
  dashboard.models.insightsViewModel->restore(std::move(fromInsights));
}

}  // namespace

View TrashPage::body(ViewContext& context) const {
  const TidewellLook look = storedLook(context);
  MacTrashModel& trash = *dashboard->models.trash;
  const OngoingFileWork& ongoingWork = *dashboard->models.ongoingWork;
  context.observe(ongoingWork);
  context.observe(*dashboard->models.latestOutcome);
  context.observe(trash);
  context.observe(*dashboard->models.cleanerViewModel);
  context.observe(*dashboard->models.insightsViewModel);
  context.observe(*dashboard->state);

  const auto& autoClean = dashboard->models.autoClean;
  if (autoClean) context.observe(*autoClean);

  const LatestOutcome::Outcome& outcome = dashboard->models.latestOutcome->on(MacCheckDetailPage::trash);
  const auto* purged = std::get_if<MacTrashPurgeOutcome>(&outcome);
  const MacTrashScreen screen = {
      .state = {.movedByYou = *trash.movedByYou,
                .wholeTrash = *trash.wholeTrash,
                .purge = *trash.purge,
                .purged = purged ? std::optional(*purged) : std::nullopt,
                .list = *trash.list,
                .selectedRowIDs = {dashboard->state, &*dashboard->state->trashSelectedRowIDs},
                .canDeleteMovedByYou = trash.canPurgeMovedByYou(),
                .canEmptyTrash = trash.canPurgeWholeTrash(),
                .undoObstacle = undoObstacle(ongoingWork).transform([this](FileWork running) {
                  return fileWorkText(running, copy);
                }),
                .purgeObstacle = ongoingWork.obstacleText(FileWork::purge, copy),
                .isListAtWork =
                    ongoingWork.isGoingOn(FileWork::restore) || ongoingWork.isGoingOn(FileWork::purge),
                .hasAutoCleanTrashItems = autoClean && !autoClean->state->ledger.empty(),
                .statusLines = statusLines(*dashboard, outcome, copy)},
      .actions = {.onToggle = [state = dashboard->state](
                                  const auto& ids) { toggleAll(state->trashSelectedRowIDs.edit(), ids); },
                  .onRestore = [dashboard = dashboard] { restoreSelection(*dashboard); },
                  .onDeleteMovedByYou =
                      [dashboard = dashboard, look] {
                        dashboard->purges.confirm(dashboard->models.trash->movedByYouPurgeRequest(), look);
                      },
                  .onOpenTrash = [dashboard = dashboard] { dashboard->reveals.openTrash(); },
                  .onEmptyTrash =
                      [dashboard = dashboard, look] {
                        dashboard->purges.confirm(dashboard->models.trash->wholeTrashPurgeRequest(), look);
                      },
                  .onStop = [&trash] { trash.stopPurge(); },
                  .onReveal = [dashboard = dashboard](const Path& item) { dashboard->reveals.reveal(item); },
                  .onOpenFullDiskAccessSettings = dashboard->checkFlow->accessSettings()},
      .copy = copy};
  return vstack({.alignment = Alignment::leading, .spacing = 6},
                MacCheckBackButton{copy, dashboard->wayBack()}, RevealNotice{dashboard->state, copy},
                pageScrollToEdge(screen | frame({.maxWidth = 640, .alignment = Alignment::leading})
                                 | fillWidth(Alignment::topLeading)));
}
