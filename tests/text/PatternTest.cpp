#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <string>
#include <thread>

#include "text/Pattern.h"

using testing::ElementsAre;
using testing::Optional;

TEST(Pattern, TellsAnEmptyGroupFromOneThatTookNoPart) {
  const auto pattern = Pattern::compile(R"(^Told (\w+)( twice)?(.*?)\.$)");
  ASSERT_TRUE(pattern);
  EXPECT_THAT(pattern->firstMatch("Told Ann."), Optional(ElementsAre("Told Ann.", "Ann", std::nullopt, "")));
  EXPECT_EQ(pattern->firstMatch("told Ann."), std::nullopt);
}

TEST(Pattern, StopsAtEveryLineBreakButTheLast) {
  const auto items = Pattern::compile("^(.+?) items$");
  ASSERT_TRUE(items);
  for (const std::string lineBreak : {"\n", "\v", "\f", "\r", "\r\n", "\u0085", "\u2028", "\u2029"}) {
    EXPECT_EQ(items->firstMatch("1" + lineBreak + "2 items"), std::nullopt);
    const std::string endsSo = "12 items" + lineBreak;
    const auto match = items->firstMatch(endsSo);
    ASSERT_TRUE(match) << testing::PrintToString(lineBreak);
    EXPECT_EQ(match->at(1), "12");
  }
  EXPECT_EQ(items->firstMatch("12 items\n\n"), std::nullopt);
}

TEST(Pattern, ReadsTheWaysInWhichLiteralTextIsWritten) {
  const struct {
    const char *expression, *text, *group;
  } cases[] = {
      {R"(^(\d+)\ items\,\ new\-ish\ \&\ \(old\)\.$)", "12 items, new-ish & (old).", "12"},
      {R"(^(\d+) records$)", "٣ records", "٣"},
      {R"(^Preview:\n([^,]+?), “done” · …$)", "Preview:\nDownloads, “done” · …", "Downloads"},
      {R"(^costs ([$.\d]+)$)", "costs $1.5", "$1.5"},
      {R"(([0-9].*)$)", "about 5 GB", "5 GB"},
  };
  for (const auto& [expression, text, group] : cases) {
    const auto pattern = Pattern::compile(expression);
    ASSERT_TRUE(pattern) << expression;
    const auto match = pattern->firstMatch(text);
    ASSERT_TRUE(match) << expression;
    EXPECT_EQ(match->at(1), group);
  }
  EXPECT_FALSE(Pattern::compile("(.+?"));
  EXPECT_FALSE(Pattern::compile("[a"));
}

TEST(Pattern, StaysQuickWhenManyOpenGroupsFindNoEnd) {
  std::string expression = "^";
  for (int group = 0; group < 12; ++group) expression += R"((.*?),\ )";
  const auto pattern = Pattern::compile(expression + "failed$");
  ASSERT_TRUE(pattern);
  std::string text;
  for (int name = 0; name < 1000; ++name) text += "a, ";
  // An engine that tries every way to split the text would not come to an end here.
  EXPECT_EQ(pattern->firstMatch(text), std::nullopt);
}

TEST(Pattern, ServesManyThreadsAtOnce) {
  const auto pattern = Pattern::compile("^(.+?) of (.+?)$");
  ASSERT_TRUE(pattern);
  std::vector<std::jthread> threads;
  for (int thread = 0; thread < 4; ++thread)
    threads.emplace_back([&pattern, thread] {
      const std::string text = std::to_string(thread) + " of 9";
      for (int round = 0; round < 500; ++round)
        ASSERT_EQ(pattern->firstMatch(text)->at(1), std::to_string(thread));
    });
}
