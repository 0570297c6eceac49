#pragma once

#include <cstdint>
#include <optional>

#include "views/Environment.h"
#include "views/tree/Element.h"

namespace views {

class Interaction;

/// A press of the pointer or a finger, or of a key.
struct Press {
  std::uint64_t time = 0;  ///< Milliseconds.
  Point position = {};
  KeyEvent key = {};  ///< None for the pointer and fingers.
  /// Two presses no further apart than this are in the same place. A finger hits less well than the pointer.
  double reach = 10;
  /// When the program got to it, in milliseconds of its own. A busy one does so late.
  std::uint64_t arrival = time;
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
  void hasEnded(const Press& press);
  /// People have just pressed something in front of the window there, such as a menu, which has gone with
  /// that.
  void hasUncovered(Point position);
  /// To be told after each painting.
  void hasPainted();
  /// False while nothing has been painted since the latest press.
  bool hasAnswered() const { return hasAnswered_; }
  /// People have gone on by themselves, and mean what they press next.
  void isOver() { latest_ = {}; }

 private:
  const Interaction& interaction_;
  Press latest_ = {};
  std::uint64_t target_ = 0;  ///< The number of the view that took the latest press, 0 for none.
  /// When the program began to do what the latest press asks for, until something else is seen in its place.
  std::optional<std::uint64_t> start_;
  bool hasAnswered_ = true;
};

/// For what takes no second press within a whole second.
inline const EnvironmentKey<bool> isUnhurriedKey{false};

}  // namespace views
