#include "TidewellUI/Page/RowArrow.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Effects.h"
#include "views/Text.h"

View RowArrow::body(ViewContext& context) const {
  return symbol(TidewellSymbol::chevronRight) | tidewellFont({12})
         | foreground(TidewellDesign::palette(context).secondaryText) | rotated(isUnfolded ? 90 : 0);
}
