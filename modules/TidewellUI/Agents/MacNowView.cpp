#include "TidewellUI/Agents/MacNowView.h"

#include "TidewellUI/Agents/MacAgentNoticeConsent.h"
#include "TidewellUI/Agents/MacAgentNoticeSettingsGroups.h"
#include "TidewellUI/Agents/MacNowFooter.h"
#include "TidewellUI/Agents/MacNowShelfCard.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MacCleanCard.h"
#include "TidewellUI/Page/MacCleanColumnPart.h"
#include "TidewellUI/Page/PageHead.h"
#include "TidewellUI/Page/PageScroll.h"
#include "desktop/Application.h"
#include "foundation/Task.h"
#include "views/Views.h"

namespace {

/// Reads the agents' sessions anew each minute: a terminal stands beside the window, and nobody clicks here
/// to see news.
Task refreshEachMinute(MacNowModel* model) {
  while (co_await Task::sleep(60)) model->refresh();
}

View notes(View texts) {
  return vstack({.alignment = Alignment::leading}, std::move(texts)) | padding({.horizontal = 18});
}

View note(const std::string& text) {
  return MacCleanCardNote{text};
}

View header(const MacNowScreenText& text, ViewContext& context) {
  return vstack({.alignment = Alignment::leading, .spacing = 6},
                PageHead{.title = text.title, .note = text.freeSpace},
                forEach(text.intro, [](const std::string& line) { return ::text(line) | idealHeight(); }))
         | tidewellFont({14}) | foreground(TidewellDesign::palette(context).secondaryText);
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
                               .hasCheckResult = onShowCheckResult != nullptr,
                               .now = Date::now()},
                              copy);
}

View MacNowView::body(ViewContext& context) const {
  context.observe(*model);
  context.observe(*agentNotice);
  const auto host = context.lazyState<MacAgentNoticeHostState>(
      [] { return MacAgentNoticeHostState{.id = Uuid::random()}; });
  const MacNowScreenText text = screenText();
  const MacNowCardAgentControls controls = {agentNotice, host.binding(), text.agentsWithCards(), copy};
  const auto card = [&](const MacNowScreenText::Shelf& shelf) {
    return MacNowShelfCard{.shelf = shelf,
                           .controls = controls,
                           .onReveal = onReveal,
                           .initialFolds = {initiallyExpandedShelfIDs.contains(shelf.id),
                                            initiallyExpandedNoticeShelfIDs.contains(shelf.id)}}
           | id(shelf.id);
  };
  const StackOptions column = {.alignment = Alignment::leading, .spacing = 16};
  const auto inColumn = [](View content) {
    return std::move(content) | frame({.maxWidth = 700, .alignment = Alignment::leading}) | fillWidth();
  };

  View page;
  if (context[macCleanColumnPart] == MacCleanColumnPart::alwaysVisible) {
    const auto shelves = text.allShelves();
    page = inColumn(
        vstack(column, header(text, context), when(!shelves.empty(), [&] { return card(shelves.front()); })));
  } else {
    page = pageScroll(inColumn(
        vstack(column, header(text, context), forEach(text.shelves, &MacNowScreenText::Shelf::id, card),
               when(text.noticeLimit,
                    [&](const std::string& limit) {
                      return notes(group(forEach(text.unplacedNotices, note), note(limit)));
                    }),
               when(text.unassigned, card),
               vstack(column, MacAgentNoticeSettingsGroups{controls}) | padding({.top = 16}),
               when(text.truncationNote, [](const std::string& line) { return notes(note(line)); }),
               when(text.searchIncompleteNote, [](const std::string& line) { return notes(note(line)); }),
               MacNowFooter{text, onStartCheck, onOpenSettings, onShowCheckResult})
        | padding({.bottom = 24})));
  }
  return page | tidewellSurface(TidewellSurfaceLevel::base) | onAppear([model = model] { model->refresh(); })
         | task([model = model] { return refreshEachMinute(model); })
         | onEvent(Application::becameActive(), [model = model] { model->refresh(); })
         | onChange(*agentNotice->rows,
                    [model = model](const auto&, const auto& rows) { model->updateRows(rows); })
         | agentNoticeConsentHost(agentNotice, host->id, copy);
}
