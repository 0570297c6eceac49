#pragma once

#include "views/Button.h"

enum class TidewellButtonKind { primary, bordered, quiet };

/// How buttons look:
///
///     button("Continue", [=] { model->start(); })
///         | buttonStyle(TidewellButtonStyle{TidewellButtonKind::primary})
struct TidewellButtonStyle {
  static constexpr double cornerRadius = 12;
  TidewellButtonKind kind;

  View body(ViewContext& context, const ButtonLook& look) const;
  bool operator==(const TidewellButtonStyle&) const = default;
};

/// For a quiet button at the edge of what it belongs to. The margin that nobody sees reaches out, so that its
/// words stand in line with those above and below.
Modifier alignedByWords();
