#include <gtest/gtest.h>

#include "text/SystemTexts.h"

namespace {

std::string number(std::uint32_t value) {
  return {reinterpret_cast<const char*>(&value), sizeof value};
}

/// A catalog that has "No" and "Yes".
std::string catalog() {
  const std::string head = number(0x950412de) + number(0) + number(2) + number(20) + number(36);
  const std::string originals = number(2) + number(52) + number(3) + number(55);
  const std::string translations = number(4) + number(59) + number(2) + number(64);
  return head + originals + translations + std::string("No\0Yes\0Nein\0Ja\0", 15);
}

}  // namespace

TEST(SystemTexts, ReadTheTranslationsOfTheSystem) {
  const MessageCatalog messages(catalog());
  EXPECT_EQ(messages.find("No"), "Nein");
  EXPECT_EQ(messages.find("Yes"), "Ja");
  EXPECT_EQ(messages.find("Maybe"), std::nullopt);
  EXPECT_EQ(systemText("", "de"), "");
  EXPECT_EQ(systemText("No such text", "de"), "No such text");
  EXPECT_EQ(systemText("Permission denied", "xx"), "Permission denied");
}

TEST(SystemTexts, FindNothingInADamagedFile) {
  for (size_t length = 0; length < catalog().size() - 3; ++length)
    EXPECT_EQ(MessageCatalog(catalog().substr(0, length)).find("Yes"), std::nullopt) << length;
}
