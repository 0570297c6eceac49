/*
 * Checks how WebAddress::parse finds the scheme and query items of a text, and which texts it
 * refuses.
 */
#include <gtest/gtest.h>

#include "foundation/WebAddress.h"

TEST(WebAddress, TellsTheItemsOfAQueryApart) {
  // Everything after "#" is the fragment, so its "?lang=de" adds no fifth item.
  const auto address =
      WebAddress::parse("HTTPS://example.com/a?Lang=zh%2DHant&empty=&flag&lang=a+b=c#x?lang=de");
  ASSERT_TRUE(address);
  EXPECT_EQ(address->scheme, "https");
  ASSERT_EQ(address->query.size(), 4);
  EXPECT_EQ(address->query[0].name, "Lang");
  EXPECT_EQ(address->query[0].value, "zh-Hant");
  EXPECT_EQ(address->query[1].value, "");
  // Without "=" an item has no value at all, unlike "empty=" above, whose value is empty.
  EXPECT_EQ(address->query[2].value, std::nullopt);
  // Only the first "=" divides name from value.
  EXPECT_EQ(address->query[3].value, "a+b=c");
}

TEST(WebAddress, FindsNoSchemeWhereThereIsNone) {
  for (const char* text : {"", "/a:b", "?http:x", "1http://a", ":x", "example.com"}) {
    const auto address = WebAddress::parse(text);
    ASSERT_TRUE(address) << text;
    EXPECT_EQ(address->scheme, "") << text;
  }
  for (const char* text : {"https://a b", "https://a/%", "https://a/%4", "https://a/%zz", "https://a\n"})
    EXPECT_FALSE(WebAddress::parse(text)) << text;
}
