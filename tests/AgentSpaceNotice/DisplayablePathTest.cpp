#include <gtest/gtest.h>

#include "AgentSpaceNotice/Probes/DisplayablePath.h"

TEST(DisplayablePath, LetsNoNameThroughThatCouldSpeakToTheAgent) {
  std::string longest;
  for (int letter = 0; letter < 240; ++letter) longest += "한";
  for (const std::string& path : {std::string(), std::string("app/build"), std::string("/tmp/a-b_c@2.0+x"),
                                  std::string("프로젝트/Größe²/٣"), longest})
    EXPECT_TRUE(isDisplayablePath(path)) << path;
  for (const std::string& path :
       {std::string("two words"), std::string("-rf"), std::string("line\nbreak"), std::string("\"quoted\""),
        std::string("<tag>"), std::string("a\0b", 3), std::string("\xFF"), std::string("cut\xED\x95"),
        std::string("e\u0301"), std::string("a\u200Bb"), std::string("\u3164"), std::string("a\u202Eb"),
        std::string("\U000E0041"), longest + "a"})
    EXPECT_FALSE(isDisplayablePath(path)) << path;
}
