#pragma once

#include "foundation/Observable.h"

class ViewWidget;

/// Keeps `DesktopAppearance` as the desktop says, for as long as the program runs.
void followAppearance();

/// Hands it down to the views, now and after each change.
[[nodiscard]] Observation handDownAppearance(ViewWidget& widget);
