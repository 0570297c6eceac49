#include "TidewellUI/Design/TidewellSurface.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "views/Layout.h"

namespace {

struct Ground {
  TidewellSurfaceLevel level;

  View body(ViewContext& context) const {
    const auto& palette = TidewellDesign::palette(context);
    return level == TidewellSurfaceLevel::base ? palette.background : palette.groupedBackground;
  }
};

}  // namespace

Modifier tidewellSurface(TidewellSurfaceLevel level) {
  return background(Ground{level});
}
