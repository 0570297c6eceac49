#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "views/Environment.h"
#include "views/tree/Element.h"

class QWidget;

namespace views {

class Node;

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
/// meant for what took the first.
class Haste {
 public:
  /// Whether `target`, which would take the press, is what people mean.
  bool isMeant(const Press& press, const Node* target);
  /// People have just pressed something in front of the window there, such as a menu, which has gone with
  /// that.
  void hasUncovered(Point position);
  /// People have gone on by themselves, and mean what they press next.
  void isOver() { latest_.reset(); }
  /// Where the pointer or a finger has pressed, if that was the latest press.
  std::optional<Point> place() const;

  /// How many presses there have been in all windows.
  static inline std::uint64_t presses = 0;

 private:
  std::optional<Press> latest_;
  std::uint64_t meant_ = 0;  ///< The number of the view that took the first press, 0 for none.
};

/// For what says itself whether it takes presses now: then it takes each of them, or none.
inline const EnvironmentKey<std::optional<bool>> takesPressesKey{std::nullopt};

/// For what people press in one row after the other.
inline const EnvironmentKey<bool> isPressedRowByRowKey{false};

/// Whether the desktop has done what it was last asked for. One that stands still passes on presses late, and
/// says that they were made only then. Whoever knows how to ask it sets this.
inline std::function<bool()> hasDesktopAnswered = [] { return true; };

/// What shows the view.
inline const EnvironmentKey<const QWidget*> surfaceKey{nullptr};

}  // namespace views
