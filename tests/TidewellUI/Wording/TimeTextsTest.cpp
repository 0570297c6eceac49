#include <gmock/gmock.h>

#include "TidewellUI/Wording/TimeTexts.h"
#include "foundation/Calendar.h"

namespace {

const TidewellCopy english{AppLanguage::english}, korean{AppLanguage::korean};

/// Noon of a day in the middle of 2026.
const Date noon = calendar::firstTime(calendar::Day(std::chrono::days(20'635)), 12, 0).value();
constexpr double hour = 3600, day = 86'400;

std::string whenText(Date date, const TidewellCopy& copy = english) {
  return timeAgoText(MacNowTimeAgo::of(date, noon), date, noon, copy);
}

}  // namespace

TEST(TimeTexts, CountTheTimeThatWentByOrTheDaysOfTheCalendar) {
  EXPECT_EQ(whenText(noon - 59), "just now");
  EXPECT_EQ(whenText(noon - 60), "1 minute ago");
  EXPECT_EQ(whenText(noon - (hour - 1)), "59 minutes ago");
  EXPECT_EQ(whenText(noon - 2 * hour), "2 hours ago");
  EXPECT_EQ(whenText(noon - 13 * hour), "yesterday");  // Though 13 hours make no day.
  EXPECT_EQ(whenText(noon - 3 * day, korean), "3일 전");
  EXPECT_THAT(whenText(noon + hour), testing::StartsWith("1:00"));
  EXPECT_THAT(whenText(noon + day), testing::Not(testing::HasSubstr("2026")));

  EXPECT_EQ(relativeAgeText(noon - 13 * hour, noon, english), "13 hours ago");
  EXPECT_EQ(relativeAgeText(noon - 1.9 * day, noon, english), "1 day ago");
  EXPECT_EQ(relativeAgeText(noon + day, noon, english), "1 minute ago");
}

TEST(TimeTexts, NameTheYearOnlyWhenItIsAnother) {
  EXPECT_THAT(dateAndTimeText(noon, noon - day, english), testing::Not(testing::HasSubstr("2026")));
  EXPECT_THAT(dateAndTimeText(noon, noon + 400 * day, english), testing::HasSubstr("2026"));
}
