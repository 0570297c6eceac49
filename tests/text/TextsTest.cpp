#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "text/Texts.h"

using testing::ElementsAre;

TEST(Texts, TrimsTheWhiteSpaceOfUnicodeOnly) {
  EXPECT_EQ(trimmed("\u00A0\t\u3000 a b\u2028\r\n\u0085"), "a b");
  EXPECT_EQ(trimmed("\u200Ba\u200B"), "\u200Ba\u200B") << "a zero-width space is a format character";
  EXPECT_EQ(trimmed(" \n\u2003"), "");
  EXPECT_EQ(trimmed(""), "");
}

TEST(Texts, SplitsWhereReadersWould) {
  EXPECT_THAT(splitIntoCharacters("ae\u0301👨‍👩‍👧🇰🇷👍🏽각"),
              ElementsAre("a", "e\u0301", "👨‍👩‍👧", "🇰🇷", "👍🏽", "각"));
  EXPECT_THAT(splitIntoCharacters("a\r\nb"), ElementsAre("a", "\r\n", "b"));
  EXPECT_THAT(splitIntoCharacters("a\xFFz"), ElementsAre("a", "\xFF", "z"));
  EXPECT_TRUE(splitIntoCharacters("").empty());
}

TEST(Texts, LowersTheCaseWithoutAnyLanguage) {
  EXPECT_EQ(lowercased("/Users/ANN/Ä"), "/users/ann/ä");
  EXPECT_EQ(lowercased("TITLE ΟΔΟΣ İ"), "title οδος i\u0307");
  EXPECT_EQ(caseFolded("STRASSE"), caseFolded("Straße"));
  EXPECT_EQ(caseFolded("ΟΔΟΣ"), caseFolded("οδος"));
}

TEST(Texts, ComposesAccentsHoweverTheyWereTyped) {
  EXPECT_EQ(composed("e\u0301"), "\u00E9");
  EXPECT_EQ(composed("\u1112\u1161\u11AB"), "한");
  EXPECT_TRUE(compareComposed("cafe\u0301", "caf\u00E9") == 0);
  EXPECT_TRUE(compareComposed("a", "B") > 0) << "capitals come first in code point order";
  // In UTF-16 order the emoji would stand first.
  EXPECT_TRUE(compareComposed("\uFF5E", "😀") < 0);
}

TEST(Texts, NeverMakeOneNameOfTwoThatAreNoUtf8) {
  const std::vector<std::string (*)(std::string_view)> changes = {lowercased, caseFolded, composed};
  for (auto change : changes) {
    EXPECT_EQ(change("ä\xFF\xE4z"), "ä\xFF\xE4z");
    EXPECT_NE(change("ä\xFF"), change("ä\xFE"));
  }
}
