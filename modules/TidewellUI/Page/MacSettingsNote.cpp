#include "TidewellUI/Page/MacSettingsNote.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Layout.h"

View MacSettingsNote::body(ViewContext& context) const {
  return ::text(text) | settingsNote(emphasis, context) | fillWidth(Alignment::leading)
         | padding({.horizontal = insetsToGroupText ? 18.0 : 0.0});
}

Modifier settingsNote(MacSettingsNote::Emphasis emphasis, const ViewContext& context) {
  const auto& palette = TidewellDesign::palette(context);
  const bool isNotice = emphasis == MacSettingsNote::Emphasis::notice;
  return tidewellFont({14, isNotice ? Weight::medium : Weight::regular})
         | foreground(isNotice ? palette.ink : palette.secondaryText) | idealHeight();
}
