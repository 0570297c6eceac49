#include "AutoClean/AutoCleanSchedule.h"

#include <algorithm>
#include <limits>

#include "AutoClean/AutoCleanState.h"
#include "foundation/Calendar.h"

namespace {

using std::chrono::days;

/// Seconds by which dates may be off though nobody has set the clock.
constexpr double mostClockDrift = 24 * 60 * 60;

/// Nothing on a day that has no such time.
std::optional<Date> checkTime(calendar::Day day, const AutoCleanConfig& config) {
  const AutoCleanConfig normalized = config.normalized();
  return calendar::firstTime(day, static_cast<int>(normalized.checkHour),
                             static_cast<int>(normalized.checkMinute));
}

/// Nothing for a date that lies far ahead: the clock was set back since, and no run would be due before it
/// gets there again.
std::optional<Date> lastRun(const AutoCleanState& state, Date now) {
  const auto start = state.lastRunStartedAt;
  return start && *start - now > mostClockDrift ? std::nullopt : start;
}

}  // namespace

bool AutoCleanSchedule::isDue(const AutoCleanConfig& config, const AutoCleanState& state, Date now) {
  if (!config.isEnabled) return false;
  const auto lastRunStartedAt = lastRun(state, now);
  const calendar::Day today = calendar::day(now);
  const auto time = checkTime(today, config);
  const bool hasPassed = time && *time <= now;
  if (!lastRunStartedAt) return hasPassed;
  // Before today's time, yesterday's is made up if nothing ran since.
  const calendar::Day latest = hasPassed ? today : today - days(1);
  return (hasPassed || checkTime(latest, config)) && latest > calendar::day(*lastRunStartedAt);
}

Date AutoCleanSchedule::countedDate(std::optional<Date> lastStart, Date now) {
  if (lastStart && *lastStart - now > mostClockDrift) return {-std::numeric_limits<double>::infinity()};
  return lastStart && now - *lastStart >= AutoCleanConfig::trashRetention ? *lastStart : now;
}

std::optional<Date> AutoCleanSchedule::nextCheck(const AutoCleanConfig& config, const AutoCleanState& state,
                                                 Date now) {
  if (!config.isEnabled) return std::nullopt;
  if (isDue(config, state, now)) return now;
  const auto lastRunStartedAt = lastRun(state, now);
  const calendar::Day today = calendar::day(now);
  const auto time = checkTime(today, config);
  const calendar::Day upcoming = time && *time > now ? today : today + days(1);
  if (!lastRunStartedAt) return checkTime(upcoming, config);
  return checkTime(std::max(upcoming, calendar::day(*lastRunStartedAt) + days(1)), config);
}
