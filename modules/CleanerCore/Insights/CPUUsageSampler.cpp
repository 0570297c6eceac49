#include "CleanerCore/Insights/CPUUsageSampler.h"

#include <algorithm>
#include <utility>

std::optional<double> CPUUsageSampler::sample(const ProcessorTicks& ticks) {
  const auto busy = [](const ProcessorTicks& each) { return each.user + each.system + each.nice; };
  const std::lock_guard lock(mutex_);
  const auto previous = std::exchange(previousSample_, ticks);
  if (!previous) return std::nullopt;
  // Threads may hand in their ticks in another order than they read them.
  const std::uint64_t busyNow = busy(ticks), busyBefore = busy(*previous);
  const std::uint64_t totalNow = busyNow + ticks.idle, totalBefore = busyBefore + previous->idle;
  if (totalNow <= totalBefore) return std::nullopt;
  const std::uint64_t busyTicks = busyNow > busyBefore ? busyNow - busyBefore : 0;
  return std::min(1.0, static_cast<double>(busyTicks) / static_cast<double>(totalNow - totalBefore));
}
