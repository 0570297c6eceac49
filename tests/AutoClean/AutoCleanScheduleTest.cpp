#include <gtest/gtest.h>

#include "AutoClean/AutoCleanSchedule.h"
#include "AutoClean/AutoCleanState.h"
#include "foundation/Calendar.h"
#include "testsupport/TestZone.h"

namespace {

using namespace std::chrono;

/// A time in June 2026, or in another month of that year.
Date at(unsigned dayOfMonth, int hour, int minute = 0, month inMonth = June) {
  return calendar::firstTime(local_days(2026y / inMonth / day(dayOfMonth)), hour, minute).value();
}

AutoCleanConfig checkingAt(std::int64_t hour, std::int64_t minute = 0) {
  return {.isEnabled = true, .checkHour = hour, .checkMinute = minute};
}

}  // namespace

TEST(AutoCleanSchedule, RunsOnceADayAndMakesUpForAMissedTime) {
  const TestZone zone("Asia/Seoul");
  const struct {
    const char* name;
    std::optional<Date> lastRun;
    Date now;
    bool isDue;
    Date next;
  } cases[] = {
      {"first day, before the time", {}, at(10, 11, 59), false, at(10, 12)},
      {"first day, at the time", {}, at(10, 12), true, at(10, 12)},
      {"turned on in the morning", at(10, 9), at(10, 15), false, at(11, 12)},
      {"ran yesterday", at(9, 12, 5), at(10, 8), false, at(10, 12)},
      {"missed yesterday", at(8, 12), at(10, 8), true, at(10, 8)},
      {"made up this morning", at(10, 8), at(10, 12), false, at(11, 12)},
      {"clock set back", at(20, 9), at(10, 15), true, at(10, 15)},
      {"clock set back by hours", at(10, 18), at(10, 15), false, at(11, 12)},
      {"away for a month", at(1, 12, 0, May), at(10, 15), true, at(10, 15)},
  };
  for (const auto& each : cases) {
    EXPECT_EQ(AutoCleanSchedule::isDue(checkingAt(12), {each.lastRun}, each.now), each.isDue) << each.name;
    EXPECT_EQ(AutoCleanSchedule::nextCheck(checkingAt(12), {each.lastRun}, each.now), each.next) << each.name;
  }
  EXPECT_FALSE(AutoCleanSchedule::isDue({}, {at(1, 12)}, at(10, 15)));
  EXPECT_FALSE(AutoCleanSchedule::nextCheck({}, {at(1, 12)}, at(10, 15)));
  EXPECT_EQ(AutoCleanSchedule::nextCheck(checkingAt(24, 60), {}, at(10, 8)), at(10, 12));
  EXPECT_TRUE(AutoCleanSchedule::isDue(checkingAt(0), {at(9, 23)}, at(10, 0)));
}

TEST(AutoCleanSchedule, FollowsClocksThatSkipOrRepeatAnHour) {
  const TestZone zone("Europe/Berlin");
  // On 29 March 02:00 is followed by 03:00; on 25 October the hour from 02:00 comes twice.
  const Date afterGap = at(29, 3, 0, March);
  EXPECT_EQ(AutoCleanSchedule::nextCheck(checkingAt(2, 30), {at(28, 3, 0, March)}, afterGap - 60), afterGap);
  const Date first = at(25, 2, 30, October);
  EXPECT_TRUE(AutoCleanSchedule::isDue(checkingAt(2, 30), {at(24, 3, 0, October)}, first));
  EXPECT_FALSE(AutoCleanSchedule::isDue(checkingAt(2, 30), {first}, first + 3600));
}
