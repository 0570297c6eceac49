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
/// to happen. They mean what was there the first time, not what has come there since.
class Haste {
 public:
  explicit Haste(const Interaction& interaction) : interaction_(interaction) {}

  /// True when the press is in the place of the one before, or of the same key, and something else would take
  /// it, which has been seen there only for a moment.
  bool isHasty(const Press& press);
  /// To be told after each painting.
  void hasPainted();
  /// People have just pressed something in front of the window there, such as a menu, which has gone with
  /// that.
  void hasUncovered(Point position);
  /// People have gone on by themselves, and mean what they press next.
  void isOver() { latest_.reset(); }

 private:
  /// How long people had seen what lies there when they pressed.
  std::uint64_t timeSeen(const Press& press) const;

  const Interaction& interaction_;
  std::optional<Press> latest_;
  // Views by their numbers, 0 for none.
  std::uint64_t target_ = 0;  ///< What took the latest press that wasn't hasty.
  std::uint64_t seen_ = 0;    ///< What people see in the place of the latest press.
  std::uint64_t since_ = 0;   ///< When that came there, in milliseconds of the program's own.
};

/// For what takes no second press within a whole second.
inline const EnvironmentKey<bool> isUnhurriedKey{false};

}  // namespace views
