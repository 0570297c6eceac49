#include <cmath>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <thread>

#include "testsupport/TestZone.h"
#include "text/DateTexts.h"

using testing::ElementsAre;

namespace {

constexpr Date afternoon = Date::fromUnixSeconds(1796313900);  // 2026-12-03 16:05 UTC, a Thursday
constexpr Date midnight = Date::fromUnixSeconds(1796256300);   // 2026-12-03 00:05 UTC

}  // namespace

TEST(DateTexts, SpeakEachLanguage) {
  const struct {
    const char *language, *medium, *mediumWithTime, *clock, *noticed, *recorded, *month, *day;
  } cases[] = {
      {"ko", "2026. 12. 3.", "2026. 12. 3. 오후 4:05", "오전 12:05", "12월 3일 오후 4:05",
       "2026년 12월 3일 오후 4:05", "2026년 12월", "12월 3일 목요일"},
      {"en", "Dec 3, 2026", "Dec 3, 2026, 4:05\u202FPM", "12:05\u202FAM", "Dec 3, 4:05\u202FPM",
       "Dec 3, 2026, 4:05\u202FPM", "December 2026", "Thursday, December 3"},
      {"ja", "2026/12/03", "2026/12/03 16:05", "0:05", "12月3日 16:05", "2026年12月3日 16:05", "2026年12月",
       "12月3日木曜日"},
      {"zh-Hans", "2026年12月3日", "2026年12月3日 16:05", "00:05", "12月3日 16:05", "2026年12月3日 16:05",
       "2026年12月", "12月3日星期四"},
      {"zh-Hant", "2026年12月3日", "2026年12月3日 下午4:05", "上午12:05", "12月3日 下午4:05",
       "2026年12月3日 下午4:05", "2026年12月", "12月3日 星期四"},
      {"es", "3 dic 2026", "3 dic 2026, 16:05", "0:05", "3 dic, 16:05", "3 dic 2026, 16:05",
       "diciembre de 2026", "jueves, 3 de diciembre"},
      {"fr", "3 déc. 2026", "3 déc. 2026, 16:05", "00:05", "3 déc., 16:05", "3 déc. 2026, 16:05",
       "décembre 2026", "jeudi 3 décembre"},
      {"de", "03.12.2026", "03.12.2026, 16:05", "00:05", "3. Dez., 16:05", "3. Dez. 2026, 16:05",
       "Dezember 2026", "Donnerstag, 3. Dezember"},
  };
  for (const auto& [language, medium, mediumWithTime, clock, noticed, recorded, month, day] : cases) {
    const DateTexts dates(language);
    EXPECT_EQ(dates.medium(afternoon), medium);
    EXPECT_EQ(dates.mediumWithTime(afternoon), mediumWithTime);
    EXPECT_EQ(dates.fields(midnight, "jm"), clock);
    EXPECT_EQ(dates.fields(afternoon, "MMMdjm"), noticed);
    EXPECT_EQ(dates.fields(afternoon, "yMMMdjm"), recorded);
    EXPECT_EQ(dates.fields(afternoon, "yMMMM"), month);
    EXPECT_EQ(dates.fields(afternoon, "MMMMEEEEd"), day);
  }
}

TEST(DateTexts, TellTheTimeInOneWay) {
  for (const char* language : {"ko", "en", "ja", "zh-Hans", "zh-Hant", "es", "fr", "de"}) {
    const DateTexts dates(language);
    for (int hour = 0; hour < 24; ++hour) {
      const Date date = midnight + hour * 3600;
      EXPECT_THAT(dates.mediumWithTime(date), testing::EndsWith(dates.fields(date, "jm")));
    }
  }
}

TEST(DateTexts, FollowTheSystemsZoneWhileRunning) {
  const DateTexts dates("de");
  TestZone zone("Asia/Seoul");
  EXPECT_EQ(dates.fields(afternoon, "MMMdjm"), "4. Dez., 01:05");
  EXPECT_EQ(dates.medium(afternoon), "04.12.2026");
  zone.moveTo("America/New_York");
  EXPECT_EQ(dates.fields(afternoon, "MMMdjm"), "3. Dez., 11:05");
  EXPECT_EQ(dates.fields(calendar::day(afternoon), "MMMMd"), "3. Dezember") << "a day has no zone";
}

TEST(DateTexts, SurviveDamagedDates) {
  for (double seconds : {1e300, -1e300, std::nan(""), std::numeric_limits<double>::infinity()})
    EXPECT_NO_THROW(DateTexts("en").mediumWithTime(Date{seconds})) << seconds;
}

TEST(DateTexts, ComeFromManyThreadsAtOnce) {
  std::vector<std::jthread> threads;
  for (const char* language : {"en", "fr", "en", "ko"})
    threads.emplace_back([language] {
      const std::string expected = DateTexts(language).mediumWithTime(afternoon);
      for (int round = 0; round < 200; ++round)
        ASSERT_EQ(DateTexts(language).mediumWithTime(afternoon), expected);
    });
}

TEST(DateTexts, TakeTheWeekFromTheLanguage) {
  for (const char* language : {"ko", "en", "ja", "zh-Hant"})
    EXPECT_EQ(firstWeekday(language), std::chrono::Sunday) << language;
  for (const char* language : {"zh-Hans", "es", "fr", "de"})
    EXPECT_EQ(firstWeekday(language), std::chrono::Monday) << language;
  EXPECT_THAT(weekdayTitles("en"), ElementsAre("Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"));
  EXPECT_EQ(weekdayTitles("fr")[0], "dim.");
  EXPECT_EQ(weekdayTitles("zh-Hans")[0], "周日");
  EXPECT_EQ(weekdayTitles("zh-Hant")[0], "週日");
}

TEST(DateTexts, BeginHeadingsWithACapitalLetter) {
  const auto day = calendar::day(afternoon);
  EXPECT_EQ(DateTexts("fr").heading(day, "yMMMM"), "Décembre 2026");
  EXPECT_EQ(DateTexts("es").heading(day, "MMMMEEEEd"), "Jueves, 3 de diciembre");
  EXPECT_EQ(DateTexts("es").fields(day, "MMMMEEEEd"), "jueves, 3 de diciembre") << "inside a sentence";
}
