#include "TidewellUI/Page/MacSettingsRow.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/MacSettingsInfoButton.h"
#include "views/Views.h"

View MacSettingsRowText::body(ViewContext& context) const {
  return vstack({.alignment = Alignment::leading, .spacing = 2},
                text(title) | tidewellFont({16, Weight::medium})
                    | foreground(TidewellDesign::palette(context).ink) | idealHeight(),
                when(detail,
                     [&](const std::string& line) {
                       return text(line) | settingsNote(detailEmphasis, context);
                     }))
         | fillWidth(Alignment::leading);
}

View MacSettingsRow::body(ViewContext& context) const {
  const View words = MacSettingsRowText{title, detail};
  const View control = trailing | tidewellFont({14});
  View infoSlot;
  if (info)
    infoSlot = MacSettingsInfoButton{title, *info};
  else if (reservesInfoSlot)
    infoSlot = MacSettingsInfoButton::Placeholder();

  const auto beside = [&](std::optional<double> leastTextWidth) {
    return hstack({.spacing = 12},
                  words
                      | frame({.minWidth = leastTextWidth,
                               .idealWidth = leastTextWidth,  // A long text wraps beside its control.
                               .maxWidth = unlimited,
                               .alignment = Alignment::leading}),
                  control | layoutPriority(1), infoSlot);
  };
  return vstack({.alignment = Alignment::leading, .spacing = 6},
                firstThatFits(Axis::horizontal, beside(scaledFontSize(220, context)), beside({}),
                              vstack({.alignment = Alignment::leading, .spacing = 8},
                                     hstack({.spacing = 12}, words, infoSlot), control)),
                when(info, [](const MacSettingsInfo& its) { return MacSettingsInfoText{its}; }))
         | settingsRowFrame();
}

Modifier settingsRowFrame() {
  return padding({.horizontal = 18, .vertical = 10})
         | frame({.maxWidth = unlimited, .minHeight = 50, .alignment = Alignment::leading});
}
