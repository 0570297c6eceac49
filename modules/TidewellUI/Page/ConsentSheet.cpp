/*
 * Lays out a sheet whose title and content scroll together above a fixed row of buttons, and the
 * titled sections that go into it. The sheet closes nothing itself: both buttons just call what
 * the caller gave them.
 */
#include "TidewellUI/Page/ConsentSheet.h"

#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "views/Views.h"

View ConsentSheet::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  const View heading = text(title) | tidewellFont({20, Weight::semibold}) | accessibility({.isHeader = true});
  // A shortcut here would let a key press agree to something still out of sight further down.
  const View confirm =
      button(confirmTitle, onConfirm) | buttonStyle(TidewellButtonStyle{TidewellButtonKind::primary});
  const View cancel = button(tidewellCopy(context).cancelTitle(), onCancel)
                      | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered})
                      | shortcut(Shortcut::cancelAction());
  // The separator and the buttons stand outside the scroll, so they stay in view however long the
  // content is. Font and ink are set around the content, which is how plain texts get them.
  return vstack(
             {.alignment = Alignment::leading, .spacing = 0},
             scroll(vstack({.alignment = Alignment::leading, .spacing = 16}, heading, content)
                    | tidewellFont({14}) | foreground(palette.ink) | padding(24)
                    | fillWidth(Alignment::leading)),
             palette.separator | frame({.height = 1}) | accessibilityHidden(),
             hstack({.spacing = 12}, spacer(), cancel, confirm) | padding({.horizontal = 24, .vertical = 16}))
         // Without a least size: in a window that is smaller, the buttons would lie outside.
         | frame({.idealWidth = 560, .maxWidth = 640, .idealHeight = idealHeight})
         | tidewellSurface(TidewellSurfaceLevel::base);
}

// Marked as a header, so a screen reader can move from section to section. The content gets no
// font here and keeps the sheet's.
View ConsentSection::body(ViewContext& context) const {
  return vstack({.alignment = Alignment::leading, .spacing = 6},
                text(title) | tidewellFont({12, Weight::medium})
                    | foreground(TidewellDesign::palette(context).secondaryText)
                    | accessibility({.isHeader = true}),
                content);
}
