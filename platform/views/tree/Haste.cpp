#include "views/tree/Haste.h"

#include <QApplication>
#include <algorithm>
#include <cmath>

#include "foundation/Clock.h"
#include "views/tree/Node.h"

namespace views {

namespace {

bool isSamePlace(const Press& first, const Press& second) {
  const Point way = second.position - first.position;
  return first.key.key == second.key.key && std::hypot(way.x, way.y) <= second.reach;
}

bool followsQuickly(const Press& first, const Press& second, const Node* target) {
  // A busy program hears of either late.
  const std::uint64_t pause = std::min(second.time - first.time, second.arrival - first.arrival);
  const bool isNextRow = target && target->value(isPressedRowByRowKey);
  return pause < static_cast<std::uint64_t>(isNextRow ? 300 : QApplication::doubleClickInterval());
}

/// Keys that write nothing, such as Shift and the arrows, press nothing either.
bool canPress(const Press& press) {
  return press.key.key == 0 || !press.key.text.empty();
}

}  // namespace

bool Haste::isMeant(const Press& press, const Node* target) {
  if (canPress(press)) ++presses;
  const bool isFirst = !latest_ || !isSamePlace(*latest_, press) || !followsQuickly(*latest_, press, target);
  latest_ = press;
  const std::uint64_t number = target ? target->number() : 0;
  const std::optional<bool> takesPresses = target ? target->value(takesPressesKey) : std::nullopt;
  if (isFirst || takesPresses == true) meant_ = number;
  return takesPresses.value_or(number == meant_);
}

void Haste::hasUncovered(Point position) {
  constexpr std::uint64_t millisecond = 1'000'000;  // Nanoseconds.
  latest_ = {.position = position, .arrival = Clock::uptime() / millisecond};
  meant_ = 0;
}

std::optional<Point> Haste::place() const {
  return latest_ && latest_->key.key == 0 ? std::optional(latest_->position) : std::nullopt;
}

}  // namespace views
