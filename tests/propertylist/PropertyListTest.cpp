/*
 * Tests PropertyList::parse on the three notations it takes: XML, binary and the "key = value;"
 * lines of strings files. The XML sample and its binary twin must give equal values, so what the
 * first test finds in one holds for the other. Small builders make hostile input, such as deep
 * nesting, arrays that hold themselves and references that multiply. The last test changes the
 * samples at random and asks only that parsing comes back.
 */
#include <gtest/gtest.h>
#include <random>

#include "propertylist/PropertyList.h"

namespace {

constexpr std::string_view xml = R"(<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
  <!-- written by another program -->
  <key>Device Name</key> <string>Ann’s &#x1F4F1; &lt;<![CDATA[&]]>&gt;</string>
  <key>Last Backup Date</key> <date>2024-01-02T03:04:05Z</date>
  <key>ascii</key> <string>plain</string>
  <key>big</key> <integer>1099511627776</integer>
  <key>data</key> <data>
    AAEC
    /w==
  </data>
  <key>huge</key> <integer>18446744073709551615</integer>
  <key>list</key> <array><string>a</string><array><string>b</string></array><dict/></array>
  <key>long</key> <string>xxxxxxxxxxxxxxxxxxxx</string>
  <key>n</key> <integer>-12</integer>
  <key>no</key> <false/>
  <key>r</key> <real>1.5</real>
  <key>yes</key> <true/>
</dict>
</plist>
)";

/// The same as `xml`, written by Python's plistlib, with a member "uid" more.
std::string binary() {
  return Data::fromBase64(
             "YnBsaXN0MDDdAQIDBAUGBwgJCgsMDQ4PEBESExQZGhscHR5bRGV2aWNlIE5hbWVfEBBMYXN0IEJhY2t1cCBEYXRlVWFzY2l"
             "p"
             "U2JpZ1RkYXRhVGh1Z2VUbGlzdFRsb25nUW5Sbm9RclN1aWRTeWVzbABBAG4AbiAZAHMAINg93PEAIAA8ACYAPjNBxaHaUoA"
             "A"
             "AFVwbGFpbhMAAAEAAAAAAEQAAQL/FAAAAAAAAAAA//////////"
             "+jFRYYUWGhF1Fi0F8QFHh4eHh4eHh4eHh4eHh4eHh4eHh4"
             "E//////////0CCM/"
             "+AAAAAAAAIAHCQgjL0JITFFWW2BiZWdrb4iRl6Cltrq8vsDB2OHi6+0AAAAAAAABAQAAAAAAAAAfAAAA"
             "AAAAAAAAAAAAAAAA7g==")
      ->bytes;
}

/// A binary list whose objects are `objects`, the first of them on top.
std::string binaryOf(const std::vector<std::string>& objects) {
  // The header takes 8 bytes, so the first object begins at offset 8. Offsets are written as
  // single bytes, so objects and header together must stay below 256 bytes.
  std::string bytes = "bplist00", offsets;
  for (const std::string& object : objects) {
    offsets += static_cast<char>(bytes.size());
    bytes += object;
  }
  const char table = static_cast<char>(bytes.size());
  // The trailer has 32 bytes: six unused, the width of an offset (1), the width of a reference
  // (1), then three big-endian numbers of 8 bytes each: the count of objects, the index of the top
  // one (0) and the place of the offset table. Only the lowest byte of the count and of the place
  // is filled in; the rest are the zeros around them.
  bytes += offsets + std::string(6, '\0') + "\1\1" + std::string(7, '\0') + static_cast<char>(objects.size());
  return bytes + std::string(15, '\0') + table;
}

// For a depth of 2 this gives "<plist><array><array></array></array></plist>".
std::string nested(int depth) {
  std::string text = "<plist>";
  for (int level = 0; level < depth; ++level) text += "<array>";
  for (int level = 0; level < depth; ++level) text += "</array>";
  return text + "</plist>";
}

}  // namespace

TEST(PropertyList, KeepsTheKindsApart) {
  const auto list = PropertyList::parse(xml);
  ASSERT_TRUE(list);
  EXPECT_EQ(*list->member("Device Name")->text(), "Ann’s 📱 <&>");
  // 1704164645 is 2024-01-02T03:04:05 in UTC, so a reader that took the local time zone would fail
  // here.
  EXPECT_EQ(list->member("Last Backup Date")->date(), Date::fromUnixSeconds(1704164645));
  EXPECT_EQ(list->member("n")->integer(), -12);
  EXPECT_EQ(list->member("n")->text(), nullptr) << "a number is no name";
  EXPECT_EQ(list->member("n")->real(), std::nullopt);
  EXPECT_EQ(list->member("r")->real(), 1.5);
  EXPECT_EQ(list->member("yes")->boolean(), true);
  EXPECT_EQ(list->member("yes")->integer(), std::nullopt);
  // The length is given because the data begins with a zero byte, at which a plain literal would
  // end.
  EXPECT_EQ(*list->member("data")->data(), Data{std::string("\0\1\2\xFF", 4)});
  EXPECT_EQ(list->member("list")->array()->size(), 3u);
  EXPECT_EQ(list->member("huge")->integer(), std::nullopt) << "beyond the range of signed numbers";
  EXPECT_EQ(list->member("missing"), nullptr);
}

TEST(PropertyList, ReadsTheSameFromBinaryAsFromXml) {
  const auto list = PropertyList::parse(binary());
  ASSERT_TRUE(list);
  // A copy, since "uid" has to go before the two can be equal; the XML has no such member.
  PropertyList::Dictionary members = *list->dictionary();
  EXPECT_EQ(members.erase("uid"), 1u);
  EXPECT_EQ(PropertyList(members), PropertyList::parse(xml));
}

TEST(PropertyList, ReadsStringsFiles) {
  // The raw string hands the backslashes to the parser, which has to resolve them itself. The pair
  // inside the comment must not become a member, and the last line has neither key nor value in
  // quotes.
  const auto list = PropertyList::parse(R"(/* Title; "not" = "this"; */
"language.title" = "Sprache \"hier\"\n100 % \U00e9";   // a note
plain.key = word;)");
  ASSERT_TRUE(list);
  EXPECT_EQ(*list->member("language.title")->text(), "Sprache \"hier\"\n100 % é");
  EXPECT_EQ(*list->member("plain.key")->text(), "word");
  // In turn: no semicolon, no equals sign, a string without end, an escape with too few digits and
  // a comment without end.
  for (const char* damaged : {R"("a" = "b")", R"("a" "b";)", R"("a" = "b;)", R"("a" = "\U00";)", "/* open"})
    EXPECT_FALSE(PropertyList::parse(damaged)) << damaged;
}

TEST(PropertyList, GivesNothingForDamagedFiles) {
  // Well-formed markup isn't enough: 30 February, the lone surrogate D800 and a second value at
  // the top are refused too. So is an entity that the file declares itself.
  for (const char* damaged :
       {"", "<plist>", "<plist></plist>", "<plist><dict><key>a</key></dict></plist>",
        "<plist><dict><string>a</string><true/></dict></plist>", "<plist><string>a</integer></plist>",
        "<plist><integer>12x</integer></plist>", "<plist><date>2024-02-30T00:00:00Z</date></plist>",
        "<plist><string>&unknown;</string></plist>", "<plist><string>&#xD800;</string></plist>",
        "<plist><true/><true/></plist>", "<plist><string>\xFF</string></plist>", "bplist00",
        "<!DOCTYPE plist [<!ENTITY a \"b\">]><plist><string>&a;</string></plist>"})
    EXPECT_FALSE(PropertyList::parse(damaged)) << damaged;
}

TEST(PropertyList, IsNotExhaustedByHostileFiles) {
  EXPECT_TRUE(PropertyList::parse(nested(100)));
  // Must be refused by a limit on depth; a parser that simply called itself for each level could
  // run out of stack.
  EXPECT_FALSE(PropertyList::parse(nested(100'000)));
  // 0xA1 is an array of one item, and the 0 after it refers to object 0, the array itself.
  EXPECT_FALSE(PropertyList::parse(binaryOf({std::string("\xA1\0", 2)}))) << "an array that holds itself";

  // Each array holds the next one ten times: 150 bytes that stand for a billion values.
  std::vector<std::string> unfolding;
  // 0xAA is an array of ten items, each a reference to object `level`. Object 0 thus holds object
  // 1 ten times, and so on to object 8, which holds the string at index 9: 10^9 strings when
  // unfolded.
  for (char level = 1; level < 10; ++level) unfolding.push_back('\xAA' + std::string(10, level));
  // The literal is in two parts because "\x51a" would be read as one escape with three digits.
  unfolding.push_back(
      "\x51"
      "a");
  EXPECT_FALSE(PropertyList::parse(binaryOf(unfolding)));
}

TEST(PropertyList, SurvivesAnyMutation) {
  // The fixed seed lets a failing round come back when the test is run again.
  std::mt19937 random(20240102);
  auto below = [&](size_t limit) { return random() % limit; };
  const std::string strings = R"("a" = "b\U00e9"; /* c */ d = e; // f)";
  for (const std::string& original : {std::string(xml), binary(), strings}) {
    for (int round = 0; round < 50'000; ++round) {
      std::string bytes = original;
      // Makes one to four changes. Erasing can leave nothing, and below(0) would then divide by
      // zero, hence the second condition.
      for (size_t change = below(4) + 1; change > 0 && !bytes.empty(); --change) {
        const size_t at = below(bytes.size());
        switch (below(4)) {
          case 0:
            bytes[at] = static_cast<char>(random());
            break;
          case 1:
            bytes.erase(at, below(20));
            break;
          case 2:
            // Copies up to 29 bytes of the sample to another place, which repeats or misplaces
            // whole tags and keys more often than single random bytes would.
            bytes.insert(at, original.substr(below(original.size()), below(30)));
            break;
          case 3:
            bytes[at] ^= static_cast<char>(1 << below(8));
            break;
        }
      }
      // A buffer of exactly this size lets the address checks see a read past the end.
      const std::vector<char> exact(bytes.begin(), bytes.end());
      // The result doesn't matter, as a change may leave the list valid. A crash, a hang or a
      // report by the address checks is what fails.
      PropertyList::parse({exact.data(), exact.size()});
    }
  }
}
