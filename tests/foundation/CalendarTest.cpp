#include <gtest/gtest.h>

#include "foundation/Calendar.h"
#include "testsupport/TestZone.h"

using calendar::Day;
using namespace std::chrono;

TEST(Calendar, FindsTheCheckTimeOfEveryKindOfDay) {
  const struct {
    const char* zone;
    year_month_day day;
    int hour, minute;
    const char* expected;
    const char* why;
  } cases[] = {
      {"Europe/Berlin", 2025y / 3 / 30, 2, 30, "2025-03-30T01:00:00.000Z",
       "skipped: the moment after the gap"},
      {"Europe/Berlin", 2025y / 3 / 30, 12, 0, "2025-03-30T10:00:00.000Z", "after the gap"},
      {"Europe/Berlin", 2025y / 10 / 26, 2, 30, "2025-10-26T00:30:00.000Z", "repeated: the first one"},
      {"Europe/Berlin", 2025y / 10 / 26, 3, 0, "2025-10-26T02:00:00.000Z", "after the repeated hour"},
      {"Europe/Berlin", 2025y / 10 / 26, 0, 0, "2025-10-25T22:00:00.000Z", "before the change"},
      {"America/Sao_Paulo", 2018y / 11 / 4, 0, 0, "2018-11-04T03:00:00.000Z", "the day begins at 01:00"},
      {"Asia/Beirut", 2022y / 3 / 27, 0, 30, "2022-03-26T22:00:00.000Z", "skipped at midnight"},
      {"America/Havana", 2025y / 11 / 2, 0, 0, "2025-11-02T04:00:00.000Z", "midnight comes twice"},
      {"Australia/Lord_Howe", 2025y / 10 / 5, 2, 15, "2025-10-04T15:30:00.000Z", "half an hour skipped"},
      {"Australia/Lord_Howe", 2025y / 4 / 6, 1, 45, "2025-04-05T14:45:00.000Z", "half an hour repeated"},
      {"Pacific/Apia", 2011y / 12 / 30, 12, 0, "none", "a day that never was"},
      {"Pacific/Apia", 2011y / 12 / 31, 0, 0, "2011-12-30T10:00:00.000Z", "the day after it"},
      {"Pacific/Kiritimati", 2025y / 1 / 1, 0, 0, "2024-12-31T10:00:00.000Z", "14 hours ahead"},
      {"Asia/Kathmandu", 2025y / 1 / 1, 23, 59, "2025-01-01T18:14:00.000Z", "quarter hours"},
  };
  for (const auto& [zone, day, hour, minute, expected, why] : cases) {
    TestZone here(zone);
    const auto date = calendar::firstTime(Day(day), hour, minute);
    EXPECT_EQ(date ? date->isoText() : "none", expected) << zone << ", " << why;
  }
}

TEST(Calendar, EachDayFollowsTheLastOneWithoutGapOrOverlap) {
  for (const char* zone :
       {"Europe/Berlin", "America/Sao_Paulo", "Australia/Lord_Howe", "Africa/Casablanca"}) {
    TestZone here(zone);
    for (Day day = Day(2018y / 1 / 1); day < Day(2020y / 1 / 1); day += days(1)) {
      const Date start = calendar::firstTime(day, 0, 0).value();
      EXPECT_EQ(calendar::day(start), day);
      EXPECT_EQ(calendar::day(start - 0.001), day - days(1));
    }
  }
}

TEST(Calendar, FollowsTheZoneAndSurvivesDamagedDates) {
  const Date date = Date::fromUnixSeconds(1735686000);  // 2024-12-31 23:00 UTC
  EXPECT_EQ(calendar::day(date), Day(2024y / 12 / 31));
  {
    TestZone zone("Asia/Seoul");
    EXPECT_EQ(calendar::day(date), Day(2025y / 1 / 1));
  }
  for (const double seconds : {1e300, -1e300, std::numeric_limits<double>::quiet_NaN()}) {
    calendar::firstTime(calendar::day({seconds}), 0, 0);
    EXPECT_FALSE(Date{seconds}.isoText().empty());
    EXPECT_FALSE(Date{seconds}.fileStamp().empty());
  }
}

TEST(Date, TextsAreInUtcAndRoundedNotCut) {
  TestZone zone("Asia/Seoul");
  for (int millisecond = 0; millisecond < 1000; ++millisecond) {
    const Date date = Date{757382400} + millisecond / 1000.0;
    EXPECT_EQ(date.isoText(), "2025-01-01T00:00:00." + std::to_string(1000 + millisecond).substr(1) + "Z");
  }
  EXPECT_EQ((Date{757382400} + 0.9996).isoText(), "2025-01-01T00:00:01.000Z");
  EXPECT_EQ((Date{757382400} + 0.9996).fileStamp(), "20250101-000000");
  EXPECT_EQ(Date::fromUnixSeconds(-0.5).isoText(), "1969-12-31T23:59:59.500Z");
}
