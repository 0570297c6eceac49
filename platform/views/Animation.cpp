#include "views/Animation.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "views/tree/ViewTree.h"

Animation Animation::spring(double response, double dampingFraction) {
  // By then the remaining way is below a thousandth.
  const double settled =
      std::log(1000.0) / (2 * std::numbers::pi / response * std::min(dampingFraction, 1.0));
  Animation animation(Curve::spring, settled * 1.4);
  animation.response_ = response;
  animation.damping_ = dampingFraction;
  return animation;
}

Animation Animation::easeIn(double seconds) {
  return {Curve::easeIn, seconds};
}
Animation Animation::easeOut(double seconds) {
  return {Curve::easeOut, seconds};
}
Animation Animation::easeInOut(double seconds) {
  return {Curve::easeInOut, seconds};
}

double Animation::progress(double seconds) const {
  if (seconds <= 0) return 0;
  if (isOver(seconds)) return 1;
  const double part = seconds / duration_;
  switch (curve_) {
    case Curve::easeIn:
      return part * part;
    case Curve::easeOut:
      return part * (2 - part);
    case Curve::easeInOut:
      return part * part * (3 - 2 * part);
    case Curve::spring:
      break;
  }
  const double frequency = 2 * std::numbers::pi / response_;
  if (damping_ >= 1) return 1 - std::exp(-frequency * seconds) * (1 + frequency * seconds);
  const double swing = frequency * std::sqrt(1 - damping_ * damping_);
  return 1
         - std::exp(-damping_ * frequency * seconds)
               * (std::cos(swing * seconds) + damping_ * frequency / swing * std::sin(swing * seconds));
}

namespace views {

namespace {

class Animated final : public Wrapper {
 public:
  Animated(View content, Animation animation, AnyValue value)
      : Wrapper(std::move(content)), animation_(animation), value_(std::move(value)) {}

  Difference update(Node& node, const Element* previous) const override {
    if (previous && static_cast<const Animated*>(previous)->value_ != value_) {
      node.data<Change>().turn = node.tree().turn();
    }
    return Difference::none;
  }
  std::optional<Animation> animationBelow(const Node& node) const override {
    const Change* change = node.existingData<Change>();
    return change && change->turn == node.tree().turn() ? std::optional(animation_) : std::nullopt;
  }

 private:
  struct Change {
    std::uint64_t turn = 0;
  };
  Animation animation_;
  AnyValue value_;
};

}  // namespace

Modifier animationOf(Animation animation, AnyValue value) {
  return [=](View view) { return make<Animated>(std::move(view), animation, value); };
}

}  // namespace views
