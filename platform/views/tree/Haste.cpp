#include "views/tree/Haste.h"

#include <QApplication>
#include <algorithm>
#include <cmath>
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

}  // namespace

bool Haste::isHasty(const Press& press) {
  Node* target = interaction_.targetOf(press);
  const bool isHasty = latest_ && since_ && isRepeated(*latest_, press) && isTooSoon(press, target);
  if (!isHasty) {
    meant_ = {target ? titleOf(*target) : "", press.time};
    since_.reset();
  } else if (isUnhurried(target)) {
    since_ = press.arrival;  // People have to stop pressing first.
  }
  latest_ = press;
  seen_ = numberOf(target);
  return isHasty;
}

bool Haste::isTooSoon(const Press& press, Node* target) const {
  constexpr std::uint64_t second = 1000;
  const auto doubleClick = static_cast<std::uint64_t>(QApplication::doubleClickInterval());
  // A busy program hears of it late.
  const std::uint64_t time = std::min(press.arrival, latest_->arrival + press.time - latest_->time);
  if (isUnhurried(target)) return time < *since_ + std::max(second, doubleClick);
  // Who does the same to one row after the other knows what comes up next. Few double-click that slowly.
  constexpr std::uint64_t quickHand = 300;
  if (target && titleOf(*target) == meant_.title)
    return time < *since_ || press.time - meant_.time < quickHand;
  return time < *since_ + doubleClick;
}

void Haste::hasPainted() {
  if (!latest_) return;
  const std::uint64_t seen = numberOf(interaction_.targetOf(*latest_));
  if (std::exchange(seen_, seen) != seen) since_ = now();
}

void Haste::hasUncovered(Point position) {
  latest_ = {.position = position, .arrival = now()};
  seen_ = 0;
  meant_ = {};
}

}  // namespace views
