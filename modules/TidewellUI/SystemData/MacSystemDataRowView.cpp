#include "TidewellUI/SystemData/MacSystemDataRowView.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/BesideOrBelow.h"
#include "TidewellUI/Page/Cards.h"
#include "TidewellUI/Page/ExpandableRow.h"
#include "TidewellUI/Page/RowText.h"
#include "TidewellUI/Page/SizeText.h"
#include "TidewellUI/SystemData/MacSystemDataRowDetail.h"
#include "views/Views.h"

View MacSystemDataRowView::body(ViewContext& context) const {
  const RowText label = {.title = row.title,
                         .detail = row.showsActionText ? std::optional(row.actionText) : std::nullopt,
                         .value = when(row.sizeText, [&](const std::string& size) {
                           return SizeText{size, row.isSizeNumeric};
                         })};
  const std::string size = row.sizeText ? ", " + *row.sizeText : "";
  return ExpandableRow{.label = label,
                       .isExpanded = context.state(false).binding(),
                       .content = MacSystemDataRowDetail{row, copy, onCheck, checkObstacle},
                       .note = when(row.isHeldBack, [&] { return consent(context); }),
                       .accessibilityLabel = row.title + size + ", " + row.actionText,
                       .help = row.summary}
         | rowCard();
}

View MacSystemDataRowView::consent(ViewContext& context) const {
  const auto control = [&]() -> View {
    switch (consentControl) {
      case MacSystemDataConsentControl::measure: {
        const std::string title = copy.text("재기", "Measure");
        return button(title, onMeasureOtherAppData)
               | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered})
               | accessibility({.label = title + ", " + row.title}) | idealSize();
      }
      case MacSystemDataConsentControl::measuring:
        return text(copy.measuringText()) | idealSize();
      case MacSystemDataConsentControl::none:
        return {};
    }
    return {};
  };
  const View note =
      text(copy.text(
          "누르면 시스템이 다른 앱의 데이터에 접근해도 되는지 물어볼 수 있어요.",
          "When you press Measure, the system may ask whether this app can access data from other apps."))
      | idealHeight();
  return besideOrBelow({}, note, control()) | tidewellFont({14})
         | foreground(TidewellDesign::palette(context).secondaryText) | padding({.bottom = 6});
}
