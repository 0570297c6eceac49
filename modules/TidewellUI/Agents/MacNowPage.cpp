#include "TidewellUI/Agents/MacNowPage.h"

#include "TidewellUI/Agents/MacAgentNoticeSettingsGroups.h"
#include "TidewellUI/Agents/MacNowFooter.h"
#include "TidewellUI/Agents/MacNowShelfCard.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MacCleanCard.h"
#include "TidewellUI/Page/MacCleanColumnPart.h"
#include "TidewellUI/Page/PageColumn.h"
#include "TidewellUI/Page/PageHead.h"
#include "TidewellUI/Page/PageScroll.h"
#include "views/Views.h"

namespace {

constexpr StackOptions column = {.alignment = Alignment::leading, .spacing = 16};

View note(const std::string& text) {
  return MacCleanCardNote{text} | padding({.horizontal = 18});
}

}  // namespace

View MacNowPage::header(ViewContext& context) const {
  return vstack({.alignment = Alignment::leading, .spacing = 6},
                PageHead{.title = text.title, .note = text.freeSpace},
                forEach(text.intro, [](const std::string& line) { return ::text(line) | idealHeight(); }))
         | tidewellFont({14}) | foreground(TidewellDesign::palette(context).secondaryText);
}

View MacNowPage::card(const MacNowScreenText::Shelf& shelf) const {
  const auto scene = scenes.find(shelf.id);
  return MacNowShelfCard{.shelf = shelf,
                         .scene = scene != scenes.end() ? std::optional(scene->second) : std::nullopt,
                         .controls = controls,
                         .onReveal = actions.onReveal,
                         .chooseAnimal = chooseAnimal,
                         .initialFolds = {initiallyExpandedShelfIDs.contains(shelf.id),
                                          initiallyExpandedNoticeShelfIDs.contains(shelf.id)}}
         | id(shelf.id);
}

View MacNowPage::body(ViewContext& context) const {
  const auto card = [this](const MacNowScreenText::Shelf& shelf) { return this->card(shelf); };
  if (context[macCleanColumnPart] == MacCleanColumnPart::alwaysVisible) {
    const std::vector<MacNowScreenText::Shelf> shelves = text.allShelves();
    return inPageColumn(
        vstack(column, header(context), when(!shelves.empty(), [&] { return card(shelves.front()); })));
  }
  return pageScrollToEdge(inPageColumn(vstack(
      column, header(context), forEach(text.shelves, &MacNowScreenText::Shelf::id, card),
      when(text.noticeLimit,
           [&](const std::string& limit) {
             return vstack({.alignment = Alignment::leading}, forEach(text.unplacedNotices, note),
                           note(limit));
           }),
      when(text.unassigned, card),
      vstack(column, MacAgentNoticeSettingsGroups{controls}) | padding({.top = 16}),
      when(text.truncationNote, note), when(text.searchIncompleteNote, note), MacNowFooter{text, actions})));
}
