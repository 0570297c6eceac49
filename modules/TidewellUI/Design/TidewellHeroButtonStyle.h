#pragma once

#include "views/Button.h"

/// The main action of a screen: a slab that stands above its edge and sinks when it is pressed.
struct TidewellHeroButtonStyle {
  static constexpr double cornerRadius = 20;

  View body(ViewContext& context, const ButtonLook& look) const;
  bool operator==(const TidewellHeroButtonStyle&) const = default;
};
