#pragma once

#include <cstdint>

#include "views/Environment.h"
#include "views/tree/Element.h"

namespace views {

class Interaction;

/// A press of the pointer or a finger, or of a key.
struct Press {
  std::uint64_t time;  ///< Milliseconds.
  Point position = {};
  KeyEvent key = {};  ///< None for the pointer and fingers.
  /// Two presses no further apart than this are in the same place. A finger hits less well than the pointer.
  double reach = 10;
};

/// Keeps presses from what nobody has seen yet. People press twice out of habit, and again when nothing seems
/// to happen. They mean what was there the first time, not what that press has brought.
class Haste {
 public:
  explicit Haste(const Interaction& interaction) : interaction_(interaction) {}

  /// True when the press follows at once on another of the same key or in the same place, and something else
  /// would take that one by now.
  bool isHasty(const Press& press);
  /// Most controls act only when people let go.
  void hasEnded(std::uint64_t time) { latest_.time = time; }
  /// People have gone on by themselves, and mean what they press next.
  void isOver() { latest_ = {}; }

 private:
  const Interaction& interaction_;
  Press latest_ = {};
  std::uint64_t target_ = 0;  ///< The number of the view that took the latest press, 0 for none.
};

/// For what takes no second press within a whole second.
inline const EnvironmentKey<bool> isUnhurriedKey{false};

}  // namespace views
