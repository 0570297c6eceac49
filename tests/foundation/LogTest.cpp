#include <gtest/gtest.h>

#include "foundation/Log.h"

TEST(Log, FileNamesForgeNoLines) {
  testing::internal::CaptureStderr();
  Log("MacTrash").error("휴지통: /a\nTidewell MacTrash error: b\x1B[2J");
  EXPECT_EQ(testing::internal::GetCapturedStderr(),
            "Tidewell MacTrash error: 휴지통: /a?Tidewell MacTrash error: b?[2J\n");
}
