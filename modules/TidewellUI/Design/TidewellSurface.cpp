#include "TidewellUI/Design/TidewellSurface.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "views/Layout.h"
#include "views/Shape.h"

namespace {

struct Ground {
  TidewellSurfaceLevel level;
  double cornerRadius = 0;

  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    const Color color = level == TidewellSurfaceLevel::base ? palette.background : palette.groupedBackground;
    return cornerRadius > 0 ? roundedRectangle(cornerRadius).filled(color) : View(color);
  }
};

}  // namespace

Modifier tidewellSurface(TidewellSurfaceLevel level) {
  return background(Ground{level});
}

Modifier tidewellSurface(TidewellSurfaceLevel level, double cornerRadius) {
  return background(Ground{level, cornerRadius});
}
