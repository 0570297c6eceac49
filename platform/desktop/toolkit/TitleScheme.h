#pragma once

#include <optional>

#include "views/Environment.h"

class QWidget;

/// Asks the desktop for a light or dark title above the window. Some desktops don't listen, and not all have
/// such titles.
void setTitleScheme(QWidget& window, std::optional<ColorScheme> scheme);
