#pragma once

#include <optional>

#include "TidewellUI/Design/TidewellTheme.h"
#include "TidewellUI/Wording/MacCheckBundle.h"
#include "TidewellUI/Wording/MacSystemDataReducer.h"
#include "views/Color.h"

/// The colours of the interface. Views take them from the palette of their theme:
///
///     const auto& palette = TidewellDesign::palette(context);
namespace TidewellDesign {

struct Palette {
  Color background;
  Color ink;
  Color secondaryText;
  Color groupedBackground;
  Color separator;
  Color controlBorder;
  Color accent;
  Color primaryButton;
  Color primaryButtonLip;
  Color primaryButtonText;
  Color usageFill;
  Color destructive;
  /// Behind the filled part of a bar; without it, the view that draws the bar chooses.
  std::optional<Color> barTrack = {};
};

const Palette& palette(TidewellTheme theme);
const Palette& palette(const ViewContext& context);

/// The colour of one group of a check. Without a scheme it is always the one for dark grounds.
Color bundleTint(MacCheckBundle bundle, ColorScheme scheme = ColorScheme::dark);

Color reducerTint(MacSystemDataReducer reducer, ColorScheme scheme);

/// A veil over the ground that sets a chosen or hovered part off from the rest.
Color subtleFill(ColorScheme scheme);

}  // namespace TidewellDesign

/// Has grey texts in the view stand in ink while `isSetOff`: on that veil they would be too pale.
Modifier tidewellInkOnVeil(bool isSetOff, const ViewContext& context);
