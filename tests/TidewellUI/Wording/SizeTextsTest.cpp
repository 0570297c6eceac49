#include <gtest/gtest.h>

#include "TidewellUI/Wording/SizeTexts.h"

TEST(SizeTexts, SayHowWellASizeIsKnown) {
  using enum MacCheckBound;
  constexpr std::int64_t gigabyte = 1 << 30;
  EXPECT_EQ(boundedSize(gigabyte, exact, {AppLanguage::german}), "1 GB");
  EXPECT_EQ(boundedSize(gigabyte, lowerBound, {AppLanguage::english}), "At least 1 GB");
  EXPECT_EQ(boundedSize(gigabyte, upperBound, {AppLanguage::korean}), "최대 1GB");
  EXPECT_EQ(boundedSize(gigabyte, upperBound, {AppLanguage::german}), "Bis zu 1 GB");
  EXPECT_EQ(inlineSizeText(gigabyte, true, {AppLanguage::english}), "at least 1 GB");
  EXPECT_EQ(inlineSizeText(gigabyte, true, {AppLanguage::german}), "mindestens 1 GB");
}
