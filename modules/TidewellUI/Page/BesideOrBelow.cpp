#include "TidewellUI/Page/BesideOrBelow.h"

#include "views/Views.h"

View besideOrBelow(BesideOrBelow gaps, View text, View control) {
  if (control.isNothing()) return text | fillWidth(Alignment::leading);
  return firstThatFits(
      Axis::horizontal,
      hstack({.alignment = gaps.alignment, .spacing = 0}, text, spacer(gaps.beside), control),
      vstack({.alignment = Alignment::leading, .spacing = gaps.below}, text, control)
          | fillWidth(Alignment::leading));
}
