#pragma once

#include <optional>

#include "views/Environment.h"
#include "views/Presentation.h"

namespace views {

inline const EnvironmentKey<std::optional<PanelStyle>> panelStyleKey{std::nullopt};

/// The colours that were asked for, else those of the scheme.
PanelStyle panelColors(const std::optional<PanelStyle>& wanted, ColorScheme scheme);

}  // namespace views
