#include "TidewellUI/Page/PageHead.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Page/BesideOrBelow.h"
#include "views/Views.h"

View PageHead::body(ViewContext& context) const {
  const Color ink = TidewellDesign::palette(context).ink;
  const View heading = text(title) | tidewellFont({titleSize, Weight::bold}) | foreground(ink) | idealHeight()
                       | accessibility({.isHeader = true});
  if (!note) return besideOrBelow({}, heading, control | idealSize());
  return besideOrBelow(
      {.below = 4, .alignment = Alignment::firstTextBaseline}, heading,
      text(*note) | tidewellFont({14}) | equalWidthDigits() | foreground(ink) | idealHeight());
}
