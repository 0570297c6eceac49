#include "TidewellUI/Page/ScanRunnerStat.h"

#include "TidewellUI/Design/TidewellDesign.h"
#include "TidewellUI/Design/TidewellSurface.h"
#include "TidewellUI/Design/TidewellTextScale.h"
#include "views/Views.h"

View ScanRunnerStat::body(ViewContext& context) const {
  const auto& palette = TidewellDesign::palette(context);
  return vstack({.alignment = Alignment::leading, .spacing = 4},
                text(label) | tidewellFont({11}) | foreground(palette.secondaryText) | lineLimit(1),
                text(value) | tidewellFont({16, Weight::medium, FontDesign::monospaced})
                    | foreground(palette.ink) | lineLimit(1))
         | padding(12) | fillWidth(Alignment::leading) | tidewellSurface(TidewellSurfaceLevel::grouped, 12)
         | accessibility({.children = Accessibility::Children::combined});
}
