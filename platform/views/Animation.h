#pragma once

#include <concepts>
#include <functional>
#include <utility>

#include "views/AnyValue.h"
#include "views/View.h"

/// How often what moves is painted anew.
constexpr double secondsPerFrame = 1.0 / 60;

/// How a change on the screen takes its time. With reduced motion nothing takes any.
class Animation {
 public:
  /// `response` is roughly the seconds it takes; a damping fraction below 1 swings past the end.
  static Animation spring(double response, double dampingFraction = 1);
  static Animation easeIn(double seconds);
  static Animation easeOut(double seconds);
  static Animation easeInOut(double seconds);

  /// How much of the way is done after `seconds`: 0 at first, 1 in the end.
  double progress(double seconds) const;
  bool isOver(double seconds) const { return seconds >= duration_; }

  bool operator==(const Animation&) const = default;

 private:
  enum class Curve { spring, easeIn, easeOut, easeInOut };
  Animation(Curve curve, double duration) : curve_(curve), duration_(duration) {}

  Curve curve_;
  double duration_;
  double response_ = 0;
  double damping_ = 1;
};

namespace views {
Modifier animationOf(Animation animation, AnyValue value);
}

/// Animates what a change of `value` does to places, sizes, opacities, offsets and turns in this
/// view. Other changes are shown at once.
template <std::equality_comparable Value>
Modifier animation(Animation animation, Value value) {
  return views::animationOf(animation, views::AnyValue::of(std::move(value)));
}

/// Animates all that the state changes in `change` do.
void withAnimation(Animation animation, const std::function<void()>& change);
