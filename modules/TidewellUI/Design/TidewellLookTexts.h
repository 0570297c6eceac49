#pragma once

#include "TidewellUI/Design/TidewellTextScale.h"
#include "TidewellUI/Design/TidewellTheme.h"
#include "TidewellUI/Wording/TidewellCopy.h"

// What the choices of the interface's look are called.

std::string appearanceModeName(TidewellAppearanceMode mode, const TidewellCopy& copy);
std::string textScaleName(TidewellTextScale scale, const TidewellCopy& copy);
/// What a screen reader says of the text that shows a size: "Preview at Large size".
std::string sizePreviewLabel(TidewellTextScale scale, const TidewellCopy& copy);
