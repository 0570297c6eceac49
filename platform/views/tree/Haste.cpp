#include "views/tree/Haste.h"

#include <QApplication>
#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "foundation/Clock.h"
#include "views/tree/Interaction.h"

namespace views {

namespace {

std::uint64_t now() {
  constexpr std::uint64_t millisecond = 1'000'000;  // Nanoseconds.
  return Clock::uptime() / millisecond;
}

std::uint64_t numberOf(const Node* node) {
  return node ? node->number() : 0;
}

bool isRepeated(const Press& first, const Press& second) {
  const Point way = second.position - first.position;
  return first.key.key == second.key.key && std::hypot(way.x, way.y) <= second.reach;
}

bool isUnhurried(const Node* target) {
  return target && target->value(isUnhurriedKey);
}

std::uint64_t pauseBefore(const Node* target) {
  constexpr std::uint64_t second = 1000;
  const auto usual = static_cast<std::uint64_t>(QApplication::doubleClickInterval());
  return isUnhurried(target) ? std::max(second, usual) : usual;
}

}  // namespace

bool Haste::isHasty(const Press& press) {
  const Node* target = interaction_.targetOf(press);
  // A neighbour that was there before is meant, however near it is.
  const bool hasChanged = numberOf(target) != target_ && seen_ != target_;
  const bool isHasty =
      latest_ && isRepeated(*latest_, press) && hasChanged && timeSeen(press) < pauseBefore(target);
  latest_ = press;
  seen_ = numberOf(target);
  if (!isHasty) target_ = seen_;
  // Before what can't be taken back, people have to stop pressing first.
  if (isHasty && isUnhurried(target)) since_ = press.arrival;
  return isHasty;
}

std::uint64_t Haste::timeSeen(const Press& press) const {
  // A busy program hears of it late.
  const std::uint64_t pause = std::min(press.time - latest_->time, press.arrival - latest_->arrival);
  const std::uint64_t pressed = latest_->arrival + pause;
  return pressed - std::min(pressed, since_);
}

void Haste::hasPainted() {
  if (!latest_) return;
  const std::uint64_t seen = numberOf(interaction_.targetOf(*latest_));
  if (std::exchange(seen_, seen) != seen) since_ = now();
}

void Haste::hasUncovered(Point position) {
  latest_ = {.position = position, .arrival = now()};
  target_ = seen_ = std::numeric_limits<std::uint64_t>::max();  // No view of this window.
  hasPainted();
}

}  // namespace views
