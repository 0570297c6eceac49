#pragma once

#include "views/Button.h"

enum class TidewellButtonKind { primary, bordered, quiet };

/// How buttons look:
///
///     button("Continue", [=] { model->start(); }) |
///     buttonStyle(TidewellButtonStyle{TidewellButtonKind::primary})
struct TidewellButtonStyle {
  static constexpr double cornerRadius = 12;
  TidewellButtonKind kind;

  View body(ViewContext& context, const ButtonLook& look) const;
  bool operator==(const TidewellButtonStyle&) const = default;
};
