#include "TidewellUI/Design/TidewellTheme.h"

#include "views/ViewContext.h"

namespace {

const EnvironmentKey<bool> isNightSkyKey{false};

TidewellTheme theme(ColorScheme colorScheme) {
  return colorScheme == ColorScheme::dark ? TidewellTheme::dark : TidewellTheme::light;
}

}  // namespace

TidewellTheme tidewellTheme(TidewellAppearanceMode mode, ColorScheme colorScheme) {
  if (mode == TidewellAppearanceMode::nightSky) return TidewellTheme::nightSky;
  return theme(preferredColorScheme(mode).value_or(colorScheme));
}

TidewellTheme tidewellTheme(const ViewContext& context) {
  return context[isNightSkyKey] ? TidewellTheme::nightSky : theme(context[Environment::colorScheme]);
}

std::optional<ColorScheme> preferredColorScheme(TidewellAppearanceMode mode) {
  switch (mode) {
    case TidewellAppearanceMode::system:
      return std::nullopt;
    case TidewellAppearanceMode::light:
      return ColorScheme::light;
    case TidewellAppearanceMode::dark:
    case TidewellAppearanceMode::nightSky:
      return ColorScheme::dark;
  }
  return std::nullopt;
}

Modifier tidewellNightSky(TidewellAppearanceMode mode) {
  return environment(isNightSkyKey, mode == TidewellAppearanceMode::nightSky);
}
