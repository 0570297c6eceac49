#pragma once

#include <optional>

#include "foundation/Date.h"

struct AutoCleanConfig;
struct AutoCleanState;

/// When automatic cleanup is due: once a day, at the time that the user chose or as soon after it as the app
/// is open. Days and times are those of the user's clocks.
///
/// A run counts for the day on which it starts, and so does turning cleanup on: the next one comes on a later
/// day, even if that day's time was still ahead. Only after one that was cut off it's due at once.
struct AutoCleanSchedule {
  static bool isDue(const AutoCleanConfig& config, const AutoCleanState& state, Date now);

  /// The date by which a run that starts `now` tells what is old. After a week without any it's the start of
  /// the last one: people have just come back, or somebody has set the clock ahead. Nothing is old when the
  /// last one lies ahead: the clock is wrong now, or was then.
  static Date countedDate(std::optional<Date> lastStart, Date now);

  /// When the next run is due, which may be `now`. Nothing when cleanup is off.
  static std::optional<Date> nextCheck(const AutoCleanConfig& config, const AutoCleanState& state, Date now);
};
