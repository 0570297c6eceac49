#include "TidewellUI/Agents/MacNowShelfSummary.h"

#include "TidewellUI/Agents/MacNowStatusPill.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/SizeText.h"
#include "TidewellUI/Page/TimedText.h"
#include "views/Views.h"

namespace {

using Line = MacNowScreenText::Line;

View shown(const Line& line) {
  return timedText(line.text, line.exactTime);
}

View shown(const std::vector<Line>& lines) {
  return forEach(lines, [](const Line& line) { return shown(line); });
}

}  // namespace

double MacNowShelfSummary::animalChooserSize(ViewContext& context) {
  return scaledFontSize(28, context);
}

View MacNowShelfSummary::title(ViewContext& context) const {
  const View name = text(shelf.title) | tidewellFont({16, Weight::bold})
                    | foreground(TidewellDesign::palette(context).ink) | idealHeight();
  const View chooserSlot = when(tapLine.has_value(), [&] {
    return View(Color::clear()) | frame({.width = animalChooserSize(context), .height = 0})
           | accessibilityHidden() | mark(std::string(animalChooserSlot));
  });
  const View titled = hstack({.spacing = 2}, name, chooserSlot);
  const View pill = when(shelf.statusPill, [](const auto& its) { return MacNowStatusPill{its}; });
  const View detail = when(shelf.statusDetail, [](const Line& line) { return shown(line); });
  return firstThatFits(
      Axis::horizontal, hstack({.spacing = 10}, titled, pill, detail),
      vstack({.alignment = Alignment::leading, .spacing = 6}, hstack({.spacing = 10}, titled, pill), detail),
      vstack({.alignment = Alignment::leading, .spacing = 6}, titled, pill, detail));
}

/// Both lines keep their room, so that nothing moves when one takes the other's place.
View MacNowShelfSummary::notice(ViewContext& context) const {
  return when(shelf.notice, [&](const Line& line) {
    const View spoken = when(tapLine, [](const std::string& its) { return text(its) | idealHeight(); });
    return zstack(Alignment::topLeading, isShowingTapLine ? shown(line) | invisible() : shown(line),
                  (isShowingTapLine ? spoken : spoken | invisible()) | accessibilityHidden())
           | foreground(TidewellDesign::palette(context).ink);
  });
}

View MacNowShelfSummary::body(ViewContext& context) const {
  const View total = when(shelf.headline, [&](const std::string& headline) {
    const View label = when(shelf.headlineLabel, [](const std::string& words) {
      return text(words) | tidewellFont({14, Weight::semibold}) | idealHeight();
    });
    return vstack({.alignment = Alignment::leading, .spacing = 2}, label,
                  TotalText{headline, shelf.isHeadlineNumber});
  });
  return vstack({.alignment = Alignment::leading, .spacing = 10}, title(context), shown(shelf.statusHints),
                total, shown(shelf.remeasuringLines), notice(context))
         | tidewellFont({14}) | foreground(TidewellDesign::palette(context).secondaryText)
         | accessibility({.children = Accessibility::Children::combined});
}
