#include <gtest/gtest.h>

#include "AgentSpaceNotice/Notice/NoticeConfig.h"
#include "AgentSpaceNotice/Probes/FreeSpaceReading.h"

namespace {

constexpr std::int64_t gigabyte = 1'000'000'000;

std::optional<std::int64_t> gigabytes(std::optional<int> count) {
  return count ? std::optional(*count * gigabyte) : std::nullopt;
}

}  // namespace

TEST(NoticeConfig, LosesOnlyTheBrokenValue) {
  const NoticeConfig defaults;
  const struct {
    std::string_view text;
    NoticeConfig expected;
  } cases[] = {
      {"{}", defaults},
      {R"({"isEnabled": 0, "memoryNoticeEnabled": false})", {true, defaults.thresholds, false}},
      {R"({"isEnabled": false, "thresholds": {"cautionBytes": 5000000000}})", {false}},
      {R"({"thresholds": {"cautionBytes": 5000000000, "lowBytes": 1.5}})", defaults},
      {R"({"thresholds": {"cautionBytes": 5000000000, "lowBytes": true}})", defaults},
      {R"({"isEnabled": null, "thresholds": {"cautionBytes": 2000000000, "lowBytes": 5000000000}})",
       {true, {5 * gigabyte, 5 * gigabyte}}},
  };
  for (const auto& [text, expected] : cases)
    EXPECT_EQ(fromJson<NoticeConfig>(Json::parse(text).value()), expected) << text;
  EXPECT_FALSE(fromJson<NoticeConfig>(Json::Array()));
}

TEST(NoticeConfig, NeverWarnsBelowAGigabyteOrLaterThanAtTheLowBound) {
  EXPECT_EQ(NoticeThresholds(5 * gigabyte, gigabyte / 2), NoticeThresholds(5 * gigabyte, gigabyte));
  EXPECT_EQ(NoticeThresholds(3 * gigabyte, 8 * gigabyte), NoticeThresholds(8 * gigabyte, 8 * gigabyte));
  EXPECT_EQ(NoticeThresholds(-1, std::numeric_limits<std::int64_t>::min()).cautionBytes, gigabyte);
}

TEST(SpaceLevel, HoldsTheFiguresAgainstTheirOwnBounds) {
  using enum SpaceLevel;
  const struct {
    std::optional<int> important, immediate;
    std::optional<SpaceLevel> expected;
  } cases[] = {
      {25, 25, roomy}, {15, 15, caution}, {25, 8, caution},  // Less than half the caution bound right now.
      {25, 4, low},    {25, 10, roomy},                      // On a bound is not under it.
      {20, 10, roomy}, {10, 10, caution}, {9, 9, low},
      {9, 8, low},     {{}, 15, caution},  // Alone, the figure has the full bounds.
      {{}, 20, roomy}, {15, {}, caution}, {{}, {}, {}},
  };
  for (const auto& [important, immediate, expected] : cases)
    EXPECT_EQ(spaceLevel({gigabytes(important), gigabytes(immediate), {}, {}}, {}), expected)
        << important.value_or(-1) << " " << immediate.value_or(-1);
}
