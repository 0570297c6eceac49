#include <algorithm>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "text/Collation.h"

using testing::ElementsAre;

TEST(Collation, SortsNamesLikeAFileManager) {
  std::vector<std::string> names = {"item10", "Zebra", "Item2", "école", "item2",
                                    "eclair", "007",   "7a",    "apple"};
  std::ranges::stable_sort(names, Collation::likeFileManager("en"));
  EXPECT_THAT(names,
              ElementsAre("007", "7a", "apple", "eclair", "école", "Item2", "item2", "item10", "Zebra"));
}

TEST(Collation, IgnoresCaseButNotAccents) {
  const Collation order = Collation::ignoringCase("en");
  EXPECT_TRUE(order.compare("ÉTÉ", "été") == 0);
  EXPECT_TRUE(order.compare("ete", "été") < 0);
  EXPECT_TRUE(order.compare("item10", "item2") < 0) << "digits don't count by value here";
}

TEST(Collation, FollowsTheLanguageThatItIsGiven) {
  EXPECT_TRUE(Collation::likeFileManager("es").compare("ñandú", "nz") > 0) << "ñ is a letter of its own";
  EXPECT_TRUE(Collation::likeFileManager("en").compare("ñandú", "nz") < 0);
  EXPECT_TRUE(Collation::likeFileManager("ko").compare("가방", "apple") < 0) << "Hangul comes first";
}
