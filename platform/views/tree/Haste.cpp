#include "views/tree/Haste.h"

#include <QApplication>
#include <algorithm>
#include <cmath>

#include "foundation/Clock.h"
#include "views/tree/Interaction.h"

namespace views {

namespace {

std::uint64_t numberOf(const Node* node) {
  return node ? node->number() : 0;
}

bool isSamePlace(const Press& first, const Press& second) {
  const Point way = second.position - first.position;
  return first.key.key == second.key.key && std::hypot(way.x, way.y) <= second.reach;
}

}  // namespace

bool Haste::isStray(const Press& press) {
  ++presses;
  // The desktop may be late to pass on presses that follow each other quickly.
  constexpr std::uint64_t quickly = 2000;
  const std::uint64_t pause = latest_ ? press.time - latest_->time : quickly;
  made_ = pause < quickly ? std::min(made_ + pause, press.arrival) : press.arrival;
  Node* target = interaction_.targetOf(press);
  const bool isStray = target && !isMeant(press, *target);
  if (!isStray) meant_ = {numberOf(target), target ? titleOf(*target) : ""};
  latest_ = press;
  return isStray;
}

bool Haste::isMeant(const Press& press, Node& target) const {
  // Whoever has gone there with the keyboard means it.
  const bool isChosen = !latest_ && press.key.key != 0;
  if (const std::uint64_t onSince = target.value(onSinceKey)) return made_ >= onSince || isChosen;
  if (!latest_ || !isSamePlace(*latest_, press)) return true;
  // A busy program hears of it late.
  const std::uint64_t pause = std::min(press.time - latest_->time, press.arrival - latest_->arrival);
  if (pause >= static_cast<std::uint64_t>(QApplication::doubleClickInterval())) return true;
  if (numberOf(interaction_.targetOf(*latest_)) == meant_.number) return true;  // Nothing has come there.
  // Who does the same to one row after the other goes on. Few double-click that slowly.
  constexpr std::uint64_t quickHand = 220;
  return pause >= quickHand && titleOf(target) == meant_.title;
}

void Haste::hasUncovered(Point position) {
  constexpr std::uint64_t millisecond = 1'000'000;  // Nanoseconds.
  latest_ = {.position = position, .arrival = Clock::uptime() / millisecond};
  meant_ = {};
}

}  // namespace views
