#include <gtest/gtest.h>

#include "foundation/Data.h"

TEST(Data, ReadsBackItsBase64OfEveryLength) {
  std::string bytes;
  for (int length = 0; length < 300; ++length) {
    EXPECT_EQ(Data::fromBase64(Data{bytes}.base64()), Data{bytes});
    bytes += static_cast<char>(length * 7);
  }
  EXPECT_EQ(Data{"ab?>"}.base64(), "YWI/Pg==");
  for (const char* text : {"YWI", "YWI=YWI=", "Y===", "====", "YW I", "YWI\n", "YW-_"})
    EXPECT_EQ(Data::fromBase64(text), std::nullopt) << text;
}
