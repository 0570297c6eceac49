/*
 * Checks that broken UTF-8 is recognised and replaced, and that each code point survives being
 * written and read again.
 */
#include <gtest/gtest.h>

#include "foundation/Utf8.h"

TEST(Utf8, RefusesFormsThatHideOrBreakCharacters) {
  // Each byte of a broken sequence becomes a U+FFFD of its own, so the three bytes E0 80 AF give
  // three, and intact text around them stays.
  const struct {
    std::string_view text, valid;
  } cases[] = {
      {"\xC0\xAF", "\uFFFD\uFFFD"},                                  // "/" in an overlong form
      {"\xE0\x80\xAF", "\uFFFD\uFFFD\uFFFD"},                        // longer still
      {"\xF0\x82\x82\xAC", "\uFFFD\uFFFD\uFFFD\uFFFD"},              // "€" in four bytes
      {"\xED\xA0\x80", "\uFFFD\uFFFD\uFFFD"},                        // a surrogate
      {"\xF4\x90\x80\x80", "\uFFFD\uFFFD\uFFFD\uFFFD"},              // above U+10FFFF
      {"long enough text\xE2\x82", "long enough text\uFFFD\uFFFD"},  // cut
      {"\x80"
       "a",
       "\uFFFDa"},
  };
  for (const auto& [text, valid] : cases) {
    EXPECT_FALSE(isValidUtf8(text)) << valid;
    EXPECT_EQ(validUtf8(text), valid);
  }
}

TEST(Utf8, ReadsBackEveryCodePoint) {
  for (char32_t c = 0; c <= 0x10FFFF; ++c) {
    // Skips the surrogates D800 to DFFF, which have no valid form in UTF-8.
    if (c == 0xD800) c = 0xE000;
    std::string text;
    appendUtf8(text, c);
    const Utf8Step step = nextUtf8(text);
    ASSERT_TRUE(step.isValid && step.codePoint == c && step.length == text.size())
        << std::hex << std::uint32_t{c};
    ASSERT_TRUE(isValidUtf8(text));
  }
}
