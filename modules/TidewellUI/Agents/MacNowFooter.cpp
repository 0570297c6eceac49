#include "TidewellUI/Agents/MacNowFooter.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellHeroButtonStyle.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/BesideOrBelow.h"
#include "TidewellUI/Page/MacCleanCard.h"
#include "TidewellUI/Page/OffBecause.h"
#include "TidewellUI/Page/OpenableRow.h"
#include "TidewellUI/Page/TimedText.h"
#include "views/Views.h"

View MacNowFooter::lastCheck(ViewContext& context) const {
  const View line = when(text.lastCheckLine, [&](const MacNowScreenText::Line& its) {
    return timedText(its.text, its.exactTime) | tidewellFont({16, Weight::semibold})
           | foreground(TidewellDesign::palette(context).ink);
  });
  const View result = when(text.checkResultButtonTitle, [&](const std::string& title) {
    return button(title, actions.onShowCheckResult)
           | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered});
  });
  return besideOrBelow({}, line, result) | rowCard();
}

View MacNowFooter::body(ViewContext& context) const {
  return vstack(
      {.alignment = Alignment::leading},
      when(text.autoCleanLine,
           [&](const MacNowScreenText::Line& line) {
             return OpenableRow{.text = {line.text},
                                .action = actions.onOpenSettings,
                                .accessibilityLabel = line.text,
                                .accessibilityValue = line.exactTime,
                                .help = line.exactTime};
           }),
      when(text.lastCheckLine || text.checkResultButtonTitle, [&] { return lastCheck(context); }),
      when(text.footerNotice,
           [](const std::string& notice) { return MacCleanCardNote{notice} | padding({.horizontal = 18}); }),
      button(::text(text.checkButtonTitle) | tidewellFont({16, Weight::bold}) | idealHeight(),
             actions.onStartCheck)
          | buttonStyle(TidewellHeroButtonStyle{}) | offBecause(actions.checkObstacle)
          | fillWidth(Alignment::trailing) | padding({.top = 8}));
}
