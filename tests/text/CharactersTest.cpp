#include <gtest/gtest.h>

#include "foundation/Characters.h"
#include "text/Characters.h"

TEST(Characters, SortsCodePointsIntoTheirCategories) {
  const struct {
    bool (*is)(char32_t);
    std::u32string_view members, others;
  } cases[] = {
      {isWhiteSpace, U" \t\n\v\u0085\u00A0\u2028\u3000", U"a\u200B\uFEFF"},
      {isLetter, U"aÄªʰ가漢ǅ", U"1-\u0301_Ⅷ"},
      {isMark, U"\u0301\uFE0F\u0903", U"a´"},
      {isNumber, U"1٣½Ⅷ", U"a一"},
      {isControl, U"\n\u007F\u0085", U" \u200B"},
      {isFormat, U"\u200D\u202E\uFEFF\u00AD", U"a\n "},
      {isLineOrParagraphSeparator, U"\u2028\u2029", U"\n "},
  };
  for (const auto& [is, members, others] : cases) {
    for (char32_t member : members) EXPECT_TRUE(is(member)) << std::hex << std::uint32_t{member};
    for (char32_t other : others) EXPECT_FALSE(is(other)) << std::hex << std::uint32_t{other};
  }
}

TEST(Characters, LowersTheCaseOfOneAlone) {
  EXPECT_EQ(lowercased(U'Σ'), "σ");
  EXPECT_EQ(lowercased(U'İ'), "i\u0307");
  EXPECT_EQ(lowercased(U'1'), "1");
}

/// The table may know characters that are newer than the installed ICU.
TEST(Characters, StandInTheTableOfProgramsWithoutIcu) {
  const std::u32string_view invisible = U"\u115F\u1160\u3164\uFFA0";
  for (char32_t c = 0; c <= 0x10FFFF; ++c)
    if (isLetter(c) || isNumber(c))
      ASSERT_EQ(isVisibleLetterOrNumber(c), !invisible.contains(c))
          << std::hex << std::uint32_t{c} << ": after an update of ICU, run script/generate-characters";
}
