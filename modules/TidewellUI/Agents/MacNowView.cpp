#include "TidewellUI/Agents/MacNowView.h"

#include "TidewellUI/Agents/MacAgentNoticeConsent.h"
#include "TidewellUI/Animals/MacAgentAnimalStorage.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "desktop/Application.h"
#include "foundation/Task.h"
#include "views/Views.h"

namespace {

/// A terminal stands beside the window, and nobody clicks here to see its news.
Task refreshEachMinute(MacNowModel* model) {
  while (co_await Task::sleep(60)) model->refresh(MacNowModel::goodFor);
}

}  // namespace

MacNowScreenText MacNowView::screenText() const {
  return MacNowScreenText::of({.shelves = *model->shelves,
                               .unassigned = *model->unassigned,
                               .measurement = *model->measurement,
                               .isFolderListTruncated = *model->isFolderListTruncated,
                               .isUnassignedSearchIncomplete = model->isUnassignedSearchIncomplete(),
                               .recentNotices = *agentNotice->recentNotices,
                               .disk = snapshot,
                               .autoClean = autoClean,
                               .lastCheckDate = lastCheckDate,
                               .notice = notice,
                               .hasCheckResult = actions.onShowCheckResult != nullptr,
                               .now = Date::now()},
                              copy);
}

View MacNowView::body(ViewContext& context) const {
  context.observe(*model);
  context.observe(*agentNotice);
  const auto host = context.lazyState<MacAgentNoticeHostState>(
      [] { return MacAgentNoticeHostState{.id = Uuid::random()}; });
  const MacNowScreenText text = screenText();
  const MacAgentAnimalStorage animals(context);
  const auto refresh = [model = model] { model->refresh(); };
  return MacNowPage{.text = text,
                    .scenes = MacNowSceneText::scenes(*model->shelves, text, animals.animalsByAgent(), copy),
                    .controls = {agentNotice, host.binding(), text.agentsWithCards(), copy},
                    .actions = actions,
                    .chooseAnimal = [animals](AgentKind agent,
                                              MacNowAnimal animal) { animals.animal(agent).set(animal); }}
         | tidewellSurface(TidewellSurfaceLevel::base) | onAppear(refresh)
         | onEvent(Application::becameActive(), refresh)
         | task([model = model] { return refreshEachMinute(model); })
         | onChange(*agentNotice->rows,
                    [model = model](const auto&, const auto& rows) { model->updateRows(rows); })
         | agentNoticeConsentHost(agentNotice, host->id, copy);
}
