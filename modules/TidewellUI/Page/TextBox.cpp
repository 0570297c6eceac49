#include "TidewellUI/Page/TextBox.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

View TextBox::body(ViewContext& context) const {
  return scroll(::text(text) | tidewellFont({12, Weight::regular, FontDesign::monospaced})
                | foreground(TidewellDesign::palette(context).ink) | selectable() | padding(12)
                | fillWidth(Alignment::leading))
         | frame({.height = 180}) | tidewellSurface(ground, cornerRadius)
         | clipped(roundedRectangle(cornerRadius));
}
