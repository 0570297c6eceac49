#include <gtest/gtest.h>

#include "text/Lists.h"

TEST(Lists, JoinWithTheLanguagesAnd) {
  const struct {
    const char *language, *two, *three;
  } cases[] = {
      {"en", "a and b", "a, b, and c"}, {"ko", "a 및 b", "a, b 및 c"},   {"ja", "a、b", "a、b、c"},
      {"zh-Hans", "a和b", "a、b和c"},   {"zh-Hant", "a和b", "a、b和c"},  {"es", "a y b", "a, b y c"},
      {"fr", "a et b", "a, b et c"},    {"de", "a und b", "a, b und c"},
  };
  for (const auto& [language, two, three] : cases) {
    EXPECT_EQ(joinedWithAnd({"a", "b"}, language), two);
    EXPECT_EQ(joinedWithAnd({"a", "b", "c"}, language), three);
    EXPECT_EQ(joinedWithAnd({"a"}, language), "a");
    EXPECT_EQ(joinedWithAnd({}, language), "");
  }
}
