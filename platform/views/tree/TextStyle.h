#pragma once

#include <optional>

#include "views/Environment.h"
#include "views/Text.h"

namespace views {

inline const EnvironmentKey<Font> fontKey{Font{}};
inline const EnvironmentKey<std::optional<Color>> foregroundKey{std::nullopt};
struct Recoloring {
  Color from, to;
  bool operator==(const Recoloring&) const = default;
};
inline const EnvironmentKey<std::optional<Recoloring>> recoloringKey{std::nullopt};
inline const EnvironmentKey<Alignment> textAlignmentKey{Alignment::leading};
inline const EnvironmentKey<double> smallestScaleKey{1.0};
inline const EnvironmentKey<bool> isSelectableKey{false};
inline const EnvironmentKey<bool> hasEqualWidthDigitsKey{false};
inline const EnvironmentKey<bool> isUnderlinedKey{false};

struct LineLimit {
  int lines = 0;  ///< 0 for none.
  Truncation truncation = Truncation::end;
  bool operator==(const LineLimit&) const = default;
};
inline const EnvironmentKey<LineLimit> lineLimitKey{LineLimit{}};

class Values;
/// The foreground colour, or the scheme's own where none was set.
Color foregroundOf(const Values& values);
Color foregroundIn(const ViewContext& context);

}  // namespace views
