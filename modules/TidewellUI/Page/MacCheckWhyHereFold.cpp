/*
 * Builds on `disclosure`, muting the title, letting the content fill the width and setting `font`
 * on the whole.
 */
#include "TidewellUI/Page/MacCheckWhyHereFold.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "views/Views.h"

View MacCheckWhyHereFold::body(ViewContext& context) const {
  const Color color = TidewellDesign::palette(context).secondaryText;
  return disclosure(text(title) | foreground(color),
                    content | fillWidth(Alignment::leading) | padding({.top = gap}))
         | tint(color) | tidewellFont(font);
}
