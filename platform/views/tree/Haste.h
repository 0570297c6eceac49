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

/// People press twice out of habit. Presses that follow each other quickly in one place, or of one key, are
/// all meant for what took the first.
class Haste {
 public:
  explicit Haste(const Interaction& interaction) : interaction_(interaction) {}

  /// True when the press is such a one, and something else would take it.
  bool isStray(const Press& press);
  /// People have just pressed something in front of the window there, such as a menu, which has gone with
  /// that.
  void hasUncovered(Point position);
  /// People have gone on by themselves, and mean what they press next.
  void isOver() { latest_.reset(); }

  /// How many there have been in all windows.
  static inline std::uint64_t presses = 0;

 private:
  bool isMeant(const Press& press, Node& target) const;

  const Interaction& interaction_;
  std::optional<Press> latest_;
  std::uint64_t made_ = 0;  ///< When people pressed it, as `Press::arrival` counts.
  struct {
    std::uint64_t number = 0;
    std::string title = {};
  } meant_;  ///< What took the first press.
};

/// For what takes no press at first, and each one later: since when, as `Press::arrival` counts, else
/// `notYet`.
inline const EnvironmentKey<std::uint64_t> onSinceKey{0};
constexpr std::uint64_t notYet = UINT64_MAX;

}  // namespace views
