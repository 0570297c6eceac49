/*
 * Checks how partsOf splits text at each character of a separator set and keeps empty parts in
 * between.
 */
#include <gmock/gmock.h>

#include "foundation/Parts.h"

TEST(Parts, StandBetweenTheSeparatorsAndNothingBehindTheLast) {
  using testing::ElementsAre;
  EXPECT_THAT(partsOf("one\n\ntwo\n", "\n"), ElementsAre("one", "", "two"));
  EXPECT_THAT(partsOf("--path=a:b", "=:"), ElementsAre("--path", "a", "b"));
  EXPECT_THAT(partsOf("", ":"), ElementsAre());
}
