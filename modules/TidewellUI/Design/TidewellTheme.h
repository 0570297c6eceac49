#pragma once

#include <optional>
#include <string_view>

#include "foundation/Enumeration.h"
#include "views/Environment.h"

class ViewContext;

/// A set of colours for the whole interface. `TidewellDesign::palette` has them.
enum class TidewellTheme { light, dark, nightSky };
constexpr auto enumNames(TidewellTheme) {
  return caseNames("light", "dark", "nightSky");
}

/// What the user chose in the settings; `system` follows the desktop.
enum class TidewellAppearanceMode { system, light, dark, nightSky };
constexpr auto enumNames(TidewellAppearanceMode) {
  return caseNames("system", "light", "dark", "nightSky");
}
constexpr std::string_view appearanceModeStorageKey = "tidewell.appearanceMode";

/// The theme to show while the desktop has `colorScheme`.
TidewellTheme tidewellTheme(TidewellAppearanceMode mode, ColorScheme colorScheme);

/// The theme in force where a view stands.
TidewellTheme tidewellTheme(const ViewContext& context);

/// What a window in that mode asks for, with nothing for following the desktop. Night sky is a dark one.
std::optional<ColorScheme> preferredColorScheme(TidewellAppearanceMode mode);

/// Tells the views in a window whether the mode is `nightSky`, which a colour scheme can't say.
Modifier tidewellNightSky(TidewellAppearanceMode mode);
