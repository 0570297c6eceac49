#include "TidewellUI/Page/MacCleanColumn.h"

#include <algorithm>

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MacCleanColumnPart.h"
#include "TidewellUI/Page/MacCleanStageView.h"
#include "TidewellUI/Page/PageColumn.h"
#include "TidewellUI/Page/PageScroll.h"
#include "TidewellUI/Wording/MacCheckDetailPage.h"
#include "views/Views.h"

namespace {

constexpr StackOptions withoutGaps = {.spacing = 0};

View link(const std::string& title, const std::optional<std::string>& note, std::function<void()> action) {
  const View label =
      hstack({.spacing = 6}, text(title) | tidewellFont({14, Weight::medium}),
             when(note, [](const std::string& words) { return text(words) | tidewellFont({12}); }),
             symbol(TidewellSymbol::chevronRight) | tidewellFont({12}));
  return button(label, std::move(action)) | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet})
         | accessibility({.label = title, .value = note});
}

}  // namespace

View MacCleanColumn::body(ViewContext& context) const {
  return vstack(withoutGaps, form(context), links() | padding({.top = 8}))
         | frame({.maxWidth = pageColumnWidth, .maxHeight = unlimited});
}

View MacCleanColumn::form(ViewContext& context) const {
  switch (context[macCleanColumnPart]) {
    case MacCleanColumnPart::whole:
      return wholeForm(context);
    case MacCleanColumnPart::alwaysVisible:
      return stageAndCard();
    case MacCleanColumnPart::withoutList:
      return stageAndCard() | environment(macCleanColumnPart, MacCleanColumnPart::whole);
  }
  return {};
}

View MacCleanColumn::wholeForm(ViewContext& context) const {
  const double leastInSight = scaledFontSize(belowMinimumHeight, context);
  const View list = offering(
      [=](ProposedSize offer, const LayoutChild& child) {
        const double needed = std::min(leastInSight, child.size({offer.width, {}}).height);
        offer.height = std::max(offer.height.value_or(0), needed);
        return offer;
      },
      firstThatFits(Axis::vertical, below, pageScroll(below)));
  // They come first, but get only what the list doesn't need.
  const View animals = firstThatFits(Axis::vertical, MacCleanStageView{stage, copy}, View())
                       | frame({.idealHeight = 0}) | layoutPriority(1);
  return firstThatFits(
      Axis::vertical,
      vstack(withoutGaps, animals, card | idealHeight(), list | padding({.top = 8}), spacer()),
      pageScroll(vstack(withoutGaps, card, below | padding({.top = 8}))));
}

View MacCleanColumn::stageAndCard() const {
  return vstack(withoutGaps, MacCleanStageView{stage, copy}, card | idealHeight());
}

View MacCleanColumn::links() const {
  const View trash = link(copy.checkTitle(MacCheckDetailPage::trash), trashLinkNote, onOpenTrash);
  const View systemData = link(copy.checkTitle(MacCheckDetailPage::systemData), {}, onOpenSystemData);
  return firstThatFits(Axis::horizontal, hstack({.spacing = 24}, trash, systemData),
                       vstack(withoutGaps, trash, systemData));
}
