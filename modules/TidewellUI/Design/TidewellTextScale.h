#pragma once

#include <string_view>

#include "foundation/Enumeration.h"
#include "views/Environment.h"
#include "views/Font.h"

class ViewContext;

/// How large the user wants texts, on top of the desktop's own text size. The usual one is `large`.
enum class TidewellTextScale { standard, large, extraLarge };
constexpr auto enumNames(TidewellTextScale) {
  return caseNames("standard", "large", "extraLarge");
}
constexpr std::string_view textScaleStorageKey = "tidewell.textScale";

/// A size of the design in whole points, as large as the user wants it. For texts, and for whatever
/// has to grow with them.
double scaledFontSize(double size, TidewellTextScale scale, DynamicTypeSize dynamicTypeSize);
/// The same with what holds where a view stands.
double scaledFontSize(double size, const ViewContext& context);

/// The text scale where a view stands.
TidewellTextScale tidewellTextScale(const ViewContext& context);

/// Sets the text scale for the view.
Modifier tidewellTextScale(TidewellTextScale scale);

/// A font as the design says it, before its size is scaled.
using TidewellFontSpec = Font;

/// Sets the font of the texts and symbols in the view, scaled:
///
///     text(title) | tidewellFont({14, Weight::medium})
Modifier tidewellFont(TidewellFontSpec spec);
