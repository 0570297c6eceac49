/*
 * Holds the colours of the themes and hands them out by theme or by view context. The lookup by
 * context returns the plain constants, or a set derived from them once if the environment asks for
 * more contrast. Both stay in place while the program runs, so views can hold the references.
 * Tints and fills go by the colour scheme instead of a palette, so more contrast leaves them as
 * they are.
 */
#include "TidewellUI/Design/TidewellDesign.h"

#include <map>

#include "views/Text.h"
#include "views/ViewContext.h"

namespace TidewellDesign {

namespace {

// `barTrack` stays empty here and in the dark palette, which leaves that colour to the view that
// draws the bar.
constexpr Palette light = {
    .background = Color::hex(0xFBF4E8),
    .ink = Color::hex(0x4A3629),
    .secondaryText = Color::hex(0x7C6B5E),
    .groupedBackground = Color::hex(0xFFFFFF),
    .separator = Color::hex(0xE6DDD1),
    .controlBorder = Color::hex(0x8A7B6F),
    .accent = Color::hex(0xB15C18),
    .primaryButton = Color::hex(0xB15C18),
    .primaryButtonLip = Color::hex(0x7F4211),
    .primaryButtonText = Color::hex(0xFFFFFF),
    .usageFill = Color::hex(0xC37E2E),
    .destructive = Color::hex(0xC4281C),
};

constexpr Palette dark = {
    .background = Color::hex(0x251F1B),
    .ink = Color::hex(0xF3E9DA),
    .secondaryText = Color::hex(0xB9B0A5),
    .groupedBackground = Color::hex(0x372E28),
    .separator = Color::hex(0x4A403A),
    .controlBorder = Color::hex(0x95897F),
    .accent = Color::hex(0xB15C18),
    .primaryButton = Color::hex(0xB15C18),
    .primaryButtonLip = Color::hex(0x7F4211),
    .primaryButtonText = Color::hex(0xFFFFFF),
    .usageFill = Color::hex(0xC08A4E),
    .destructive = Color::hex(0xFF6B64),
};

// Accent and primary button colours are the same in all three palettes, so a change to one of them
// belongs in each.
constexpr Palette nightSky = {
    .background = Color::hex(0x1B2040),
    .ink = Color::hex(0xF3E9D8),
    .secondaryText = Color::hex(0xAEB3D0),
    .groupedBackground = Color::hex(0x272D52),
    .separator = Color::hex(0x3A406A),
    .controlBorder = Color::hex(0x868CB4),
    .accent = Color::hex(0xB15C18),
    .primaryButton = Color::hex(0xB15C18),
    .primaryButtonLip = Color::hex(0x7F4211),
    .primaryButtonText = Color::hex(0xFFFFFF),
    .usageFill = Color::hex(0xC08A4E),
    .destructive = Color::hex(0xFF6B64),
    .barTrack = Color::hex(0x3B4272),
};

/// Ink in place of grey texts, and stronger frames.
Palette withMoreContrast(Palette palette) {
  const auto halfway = [](double one, double other) { return (one + other) / 2; };
  // Copies taken before anything is overwritten: the separator gets the old border colour, and the
  // new border is mixed from it.
  const Color frame = palette.controlBorder, ink = palette.ink;
  palette.separator = frame;
  // In the light palette the red parts 138 and 74, out of 255, give 106.
  palette.controlBorder = {halfway(frame.red, ink.red), halfway(frame.green, ink.green),
                           halfway(frame.blue, ink.blue)};
  palette.secondaryText = ink;
  return palette;
}

/// A colour for light grounds and one for dark grounds.
struct Tint {
  std::uint32_t light;
  std::uint32_t dark;

  // Whatever isn't the dark scheme gets the light value.
  Color in(ColorScheme scheme) const { return Color::hex(scheme == ColorScheme::dark ? dark : light); }
};

}  // namespace

const Palette& palette(TidewellTheme theme) {
  switch (theme) {
    case TidewellTheme::light:
      return light;
    case TidewellTheme::dark:
      return dark;
    case TidewellTheme::nightSky:
      return nightSky;
  }
  // Reached only by a value outside the enumeration.
  return light;
}

const Palette& palette(const ViewContext& context) {
  const TidewellTheme theme = tidewellTheme(context);
  if (!context[Environment::increasesContrast]) return palette(theme);
  // Built at the first call that needs it and not changed afterwards, so references into the map
  // stay valid.
  static const auto clearer = [] {
    std::map<TidewellTheme, Palette> all;
    for (const TidewellTheme each : allCases<TidewellTheme>())
      all.emplace(each, withMoreContrast(palette(each)));
    return all;
  }();
  // `at` throws for a missing key, so a new theme must be among `allCases`.
  return clearer.at(theme);
}

Color bundleTint(MacCheckBundle bundle, ColorScheme scheme) {
  switch (bundle) {
    case MacCheckBundle::cachesAndLogs:
      return Tint{0x3A9E82, 0x7DE0C4}.in(scheme);
    case MacCheckBundle::developerCaches:
      return Tint{0xBB8316, 0xFFBD73}.in(scheme);
    case MacCheckBundle::otherDeveloperFiles:
      return Tint{0x8C75E0, 0xC2B0FF}.in(scheme);
    case MacCheckBundle::appCaches:
      return Tint{0x498FE4, 0x94CCFF}.in(scheme);
  }
  return {};
}

Color reducerTint(MacSystemDataReducer reducer, ColorScheme scheme) {
  switch (reducer) {
    case MacSystemDataReducer::thisApp:
      return Tint{0x3F9A5B, 0x8FDCA6}.in(scheme);
    case MacSystemDataReducer::user:
      return Tint{0x4B80CF, 0xA8C4FF}.in(scheme);
    case MacSystemDataReducer::macOS:
      return Tint{0x857A70, 0xA89C90}.in(scheme);
  }
  return {};
}

// The inks of the dark and light palettes, thinned so that the ground shows through: a veil
// lightens dark grounds and darkens light ones.
Color subtleFill(ColorScheme scheme) {
  return scheme == ColorScheme::dark ? Color::hex(0xF3E9DA).withOpacity(0.14)
                                     : Color::hex(0x4A3629).withOpacity(0.10);
}

}  // namespace TidewellDesign

// It goes by the exact grey of the current palette, so texts in another colour are left alone.
// With more contrast that grey is already ink, and nothing changes.
Modifier tidewellInkOnVeil(bool isSetOff, const ViewContext& context) {
  const auto& palette = TidewellDesign::palette(context);
  return recolored(palette.secondaryText, isSetOff ? palette.ink : palette.secondaryText);
}
