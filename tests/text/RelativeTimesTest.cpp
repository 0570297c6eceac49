#include <gtest/gtest.h>

#include "text/RelativeTimes.h"

TEST(RelativeTimes, GiveTheNumberButForYesterday) {
  const struct {
    const char *language, *minutes, *hour, *days, *yesterday;
  } cases[] = {
      {"en", "40 minutes ago", "1 hour ago", "2 days ago", "yesterday"},
      {"ko", "40분 전", "1시간 전", "2일 전", "어제"},
      {"ja", "40 分前", "1 時間前", "2 日前", "昨日"},
      {"zh-Hans", "40分钟前", "1小时前", "2天前", "昨天"},
      {"zh-Hant", "40 分鐘前", "1 小時前", "2 天前", "昨天"},
      {"es", "hace 40 minutos", "hace 1 hora", "hace 2 días", "ayer"},
      {"fr", "il y a 40 minutes", "il y a 1 heure", "il y a 2 jours", "hier"},
      {"de", "vor 40 Minuten", "vor 1 Stunde", "vor 2 Tagen", "gestern"},
  };
  for (const auto& [language, minutes, hour, days, yesterday] : cases) {
    EXPECT_EQ(timeAgo(40, TimeUnit::minute, language), minutes);
    EXPECT_EQ(timeAgo(1, TimeUnit::hour, language), hour);
    EXPECT_EQ(timeAgo(2, TimeUnit::day, language), days);
    EXPECT_EQ(yesterdayText(language), yesterday);
  }
}
