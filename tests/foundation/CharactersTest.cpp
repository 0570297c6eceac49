#include <gtest/gtest.h>
#include <string_view>

#include "foundation/Characters.h"

using namespace std::string_view_literals;

TEST(Characters, TellsLettersAndNumbersFromWhatCouldHideOrMislead) {
  for (const char32_t c : U"azAZ09éßǅʰªא中한½Ⅷ٣𝒜\U000323AF"sv)
    EXPECT_TRUE(isVisibleLetterOrNumber(c)) << "U+" << std::hex << static_cast<unsigned>(c);
  for (const char32_t c :
       U"\0 -_/.\u0301\u00AD\u200B\u202E\u115F\u1160\u3164\uFFA0\uFFFD€😀\U000323B0\U0010FFFF"sv)
    EXPECT_FALSE(isVisibleLetterOrNumber(c)) << "U+" << std::hex << static_cast<unsigned>(c);
}
