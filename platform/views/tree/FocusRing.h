#pragma once

#include "views/Environment.h"
#include "views/Geometry.h"

namespace views {

class Node;
class Painting;

inline const EnvironmentKey<bool> isFocusableKey{true};
inline const EnvironmentKey<bool> inheritsFocusKey{false};
inline const EnvironmentKey<bool> showsFocusRingKey{true};

/// The line around a control in keyboard focus that doesn't show its focus itself, while people use the
/// keyboard.
struct FocusRing {
  static constexpr double distance = 2;
  static constexpr double width = 2;

  static Rect area(const Rect& bounds) { return bounds.insetBy(-distance - width); }
  /// `cornerRadius` is that of the control, which the line follows.
  static void paint(const Node& node, Painting& painting, double cornerRadius = 0);
};

}  // namespace views
