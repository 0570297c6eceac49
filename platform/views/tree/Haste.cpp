#include "views/tree/Haste.h"

#include <QApplication>
#include <algorithm>
#include <cmath>
#include <limits>

#include "foundation/Clock.h"
#include "views/tree/Interaction.h"

namespace views {

namespace {

constexpr std::uint64_t millisecond = 1'000'000;  // Nanoseconds.

std::uint64_t numberOf(const Node* node) {
  return node ? node->number() : 0;
}

bool isRepeated(const Press& first, const Press& second) {
  const Point way = second.position - first.position;
  return first.key.key == second.key.key && std::hypot(way.x, way.y) <= second.reach;
}

/// How long people can have seen what the first one has brought.
std::uint64_t pauseBetween(const Press& first, const Press& second) {
  return std::min(second.time - first.time, second.arrival - first.arrival);
}

std::uint64_t pauseBefore(const Node* target) {
  constexpr std::uint64_t second = 1000;
  const auto usual = static_cast<std::uint64_t>(QApplication::doubleClickInterval());
  return target && target->value(isUnhurriedKey) ? std::max(second, usual) : usual;
}

}  // namespace

bool Haste::isHasty(const Press& press) {
  const Node* target = interaction_.targetOf(press);
  // A neighbour that was there before is meant, however near it is.
  const bool hasChanged = numberOf(target) != target_ && numberOf(interaction_.targetOf(latest_)) != target_;
  if (hasChanged && isRepeated(latest_, press) && pauseBetween(latest_, press) < pauseBefore(target)) {
    hasEnded(press);  // A third one isn't meant either.
    return true;
  }
  latest_ = press;
  target_ = numberOf(target);
  return false;
}

void Haste::hasEnded(const Press& press) {
  latest_.time = press.time;
  latest_.arrival = press.arrival;
  start_ = Clock::uptime();
  hasAnswered_ = false;
}

void Haste::hasUncovered(Point position) {
  latest_ = {.position = position, .arrival = Clock::uptime() / millisecond};
  target_ = std::numeric_limits<std::uint64_t>::max();  // No view of this window.
}

void Haste::hasPainted() {
  hasAnswered_ = true;
  if (!start_ || numberOf(interaction_.targetOf(latest_)) == target_) return;
  latest_.arrival += (Clock::uptime() - *start_) / millisecond;
  start_.reset();
}

}  // namespace views
