#include "TidewellUI/Page/MacSettingsInfoButton.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

namespace {

/// Of the symbol, without the button's margins.
double slotWidth(const ViewContext& context) {
  return scaledFontSize(20, context);
}

}  // namespace

View MacSettingsInfoButton::body(ViewContext& context) const {
  const bool isOpen = info.isExpanded.get();
  const std::string showDetails = info.copy.text("자세히 보기", "Show details");
  const View picture = symbol(isOpen ? TidewellSymbol::infoCircleFill : TidewellSymbol::infoCircle)
                       | tidewellFont({16}) | frame({.width = slotWidth(context)});
  return button(picture, [isExpanded = info.isExpanded] { isExpanded.set(!isExpanded.get()); })
         | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet})
         | accessibility({.label = subject + ", " + showDetails,
                          .value = info.copy.expansionStateText(isOpen),
                          .isExpanded = isOpen})
         | tooltip(showDetails);
}

View MacSettingsInfoButton::Placeholder::body(ViewContext& context) const {
  return Color::clear() | frame({.width = slotWidth(context) + 16, .height = 1}) | accessibilityHidden();
}

View MacSettingsInfoText::body(ViewContext& context) const {
  if (!info.isExpanded.get()) return {};
  return text(explanation(info.key, info.copy)) | tidewellFont({14})
         | foreground(TidewellDesign::palette(context).secondaryText) | idealHeight()
         | fillWidth(Alignment::leading);
}
