#pragma once

#include <cstdint>
#include <optional>
#include <string>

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

  /// True when the press is in the place of the one before, or of the same key, and what would take it has
  /// been seen there only for a moment.
  bool isHasty(const Press& press);
  /// To be told after each painting.
  void hasPainted();
  /// People have just pressed something in front of the window there, such as a menu, which has gone with
  /// that.
  void hasUncovered(Point position);
  /// People have gone on by themselves, and mean what they press next.
  void isOver() { latest_.reset(); }

 private:
  /// True when people can't mean what lies there now.
  bool isTooSoon(const Press& press, Node* target) const;

  const Interaction& interaction_;
  std::optional<Press> latest_;
  struct {
    std::string title;  ///< Of what took it.
    std::uint64_t time = 0;
  } meant_;                 ///< The latest press that wasn't hasty.
  std::uint64_t seen_ = 0;  ///< The number of the view in the place of the latest press, 0 for none.
  /// When something else than what took `meant_` came there, in milliseconds as `arrival` is.
  std::optional<std::uint64_t> since_;
};

/// For what takes no second press within a whole second.
inline const EnvironmentKey<bool> isUnhurriedKey{false};

}  // namespace views
