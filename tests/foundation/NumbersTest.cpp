#include <gtest/gtest.h>
#include <limits>
#include <vector>

#include "foundation/Numbers.h"

constexpr std::int64_t lowest = std::numeric_limits<std::int64_t>::min();
constexpr std::int64_t highest = std::numeric_limits<std::int64_t>::max();

TEST(Numbers, SumsStopAtTheEndsOfTheirRange) {
  EXPECT_EQ(saturatingSum(highest, 1), highest);
  EXPECT_EQ(saturatingSum(lowest, -1), lowest);
  EXPECT_EQ(saturatingSum(highest, lowest), -1);
  EXPECT_EQ(saturatingTotal(std::vector{highest, std::int64_t(1), lowest}, std::identity()), highest);
}

TEST(Numbers, ExactResultsSayWhenTheyDoNotFit) {
  EXPECT_EQ(exactSum(highest, 1), std::nullopt);
  EXPECT_EQ(exactSum(highest - 1, 1), highest);
  EXPECT_EQ(exactDifference(0, lowest), std::nullopt);
  EXPECT_EQ(exactDifference(-1, lowest), highest);
}

TEST(Numbers, DecimalTextAlwaysHasItsPoint) {
  const struct {
    double number;
    const char* text;
  } cases[] = {
      {0, "0.0"},
      {-0.0, "-0.0"},
      {2, "2.0"},
      {100000, "100000.0"},
      {1700000000, "1700000000.0"},
      {1700000000.123457, "1700000000.123457"},
      {0.1 + 0.2, "0.30000000000000004"},
      {0.00001, "0.00001"},
      {0.000001, "1.0e-06"},
      {9007199254740992, "9007199254740992.0"},
      {1e16, "1.0e+16"},
      {-1.5e300, "-1.5e+300"},
      {std::numeric_limits<double>::denorm_min(), "5.0e-324"},
      {-std::numeric_limits<double>::max(), "-1.7976931348623157e+308"},
  };
  for (const auto& [number, text] : cases) {
    EXPECT_EQ(decimalText(number), text);
    EXPECT_EQ(std::strtod(text, nullptr), number) << text;
  }
}
