/*
 * Checks that JSON text survives parsing and writing with its member order, the spelling of its
 * numbers and its layout. A parse gives either a document, made of a root value and the style of
 * its layout, or an error with a problem and an offset. Writing needs that style handed back in,
 * so the tests pass the document's style along with its root.
 */
#include <gtest/gtest.h>

#include "AgentSpaceNotice/Connector/OrderedJSON.h"

using namespace std::string_literals;
using Problem = OrderedJSON::ParseError::Problem;

namespace {

std::string rewritten(std::string_view text) {
  const auto document = OrderedJSON::parse(text);
  // value() throws when the writer gives up, which fails the test at once.
  return document ? document->root.serialized(document->style).value() : "(does not parse)";
}

std::string nested(size_t depth) {
  // A depth of 3 gives "[[[]]]", so the innermost opening bracket is at offset depth - 1.
  return std::string(depth, '[') + std::string(depth, ']');
}

}  // namespace

TEST(OrderedJSON, GivesAFileInTheUsualLayoutBackToTheByte) {
  for (const char* text : {
           "{\n  \"z\": 1,\n  \"a\": {\n    \"&<>/\": \"\\/\\u00e9\\ud83d\\ude00 é\"\n  }\n}\n",
           "[\n\t-0,\n\t1.50,\n\t2E+05,\n\t123456789012345678901234567890,\n\t[],\n\t{}\n]",
           "{\r\n   \"a\": [\r\n      true,\r\n      null\r\n   ]\r\n}\r\n",
           "\"\xE2\x80\xA8\x7F\"",
       })
    EXPECT_EQ(rewritten(text), text);
}

TEST(OrderedJSON, LaysAnyOtherFileOutAnew) {
  const struct {
    const char *given, *expected;
  } cases[] = {
      {"{\"a\":[1,{ }],\"b\":[ ]}", "{\n  \"a\": [\n    1,\n    {}\n  ],\n  \"b\": []\n}"},
      {"{\n    \"a\": 1,\n\n    \"b\": 2\n}\n\n", "{\n    \"a\": 1,\n    \"b\": 2\n}\n"},
      // The first line that is indented and not blank names the indent.
      {"   [\n \t \n\t1,\n  2]", "[\n\t1,\n\t2\n]"},
  };
  // The first text has no line break to learn from and gets two spaces. In the third, the spaces
  // before the opening bracket don't count and the next line is blank, so the tab before 1 becomes
  // the indent and replaces the two spaces before 2.
  for (const auto& [given, expected] : cases) EXPECT_EQ(rewritten(given), expected);
}

TEST(OrderedJSON, RefusesWhatIsNotExactlyOneValueAndSaysWhere) {
  const struct {
    // A std::string, because the case with a lone NUL byte would be empty as a C string.
    std::string text;
    // Offsets count bytes from 0. A bad escape is reported at its backslash, a misspelled word at
    // its first letter and a text that ends too early at its length, as with 3 for an unclosed
    // "ab.
    OrderedJSON::ParseError error;
  } cases[] = {
      {"\xEF\xBB\xBF{}", {Problem::byteOrderMark}},
      {"\xEF\xBB", {Problem::notUTF8}},
      {"\"\xC0\xAF\"", {Problem::notUTF8}},
      {"\"\xED\xA0\x80\"", {Problem::notUTF8}},
      {"", {Problem::invalid, 0}},
      {" \n", {Problem::invalid, 2}},
      {std::string("\0", 1), {Problem::invalid, 0}},
      {"{} // comment", {Problem::invalid, 3}},
      {"/* comment */ {}", {Problem::invalid, 0}},
      {"[1,]", {Problem::invalid, 3}},
      {"{\"a\":1, }", {Problem::invalid, 8}},
      {"{\"a\" 1}", {Problem::invalid, 5}},
      {"{a:1}", {Problem::invalid, 1}},
      {"{\"a\":[1", {Problem::invalid, 7}},
      {"[1}", {Problem::invalid, 2}},
      {"01", {Problem::invalid, 1}},
      {"+1", {Problem::invalid, 0}},
      {".5", {Problem::invalid, 0}},
      {"[5.]", {Problem::invalid, 3}},
      {"1e+", {Problem::invalid, 3}},
      {"[True]", {Problem::invalid, 1}},
      {"nul", {Problem::invalid, 0}},
      {"\"a\tb\"", {Problem::invalid, 2}},
      {"\"ab", {Problem::invalid, 3}},
      {"\"a\\x\"", {Problem::invalid, 2}},
      {"\"\\u12g4\"", {Problem::invalid, 1}},
      {"\"a\\udc00\"", {Problem::invalid, 2}},
      {"\"a\\ud83d\\u0041\"", {Problem::invalid, 2}},
      {"{\"a\":1,\"\\u0061\":2}", {Problem::duplicateKey}},
      {nested(513), {Problem::invalid, 512}},
  };
  for (const auto& [text, error] : cases) {
    const auto document = OrderedJSON::parse(text);
    ASSERT_FALSE(document) << text;
    EXPECT_EQ(document.error().problem, error.problem) << text;
    EXPECT_EQ(document.error().offset, error.offset) << text;
  }
  // 512 levels are the most that parse; the 513th bracket, at offset 512, is refused above.
  EXPECT_TRUE(OrderedJSON::parse(nested(512)));
}

TEST(OrderedJSON, FindsAMemberHoweverItsKeyIsSpelled) {
  // An accented letter and the same letter with a combining accent are two keys.
  const auto document =
      OrderedJSON::parse("{\"\\u0068ooks\": \"\\ud83d\\ude00\", \"é\": 1, \"e\xCC\x81\": 2}");
  ASSERT_TRUE(document);
  EXPECT_EQ(document->root.value("hooks")->stringValue(), "😀");
  // Keys are compared by their decoded characters without Unicode normalization, so both spellings
  // of the accented letter stay.
  EXPECT_EQ(document->root.object()->size(), 3u);
  EXPECT_EQ(document->root.value("other"), nullptr);
  EXPECT_EQ(OrderedJSON(OrderedJSON::Array()).value("hooks"), nullptr);
}

TEST(OrderedJSON, EscapesOnlyWhatMustBe) {
  // The s suffix keeps the text from ending at its \0.
  const std::string text = "a\"\\/\b\f\n\r\t\0\x1B\x7F&>é😀"s;
  const std::string raw = OrderedJSON::escapedStringText(text);
  EXPECT_EQ(raw, "a\\\"\\\\/\\b\\f\\n\\r\\t\\u0000\\u001b\x7F&>é😀");
  EXPECT_EQ(OrderedJSON::decodeStringText(raw), text);
  for (const char* invalid : {"a\"b", "a\tb", "\\", "a\\"})
    EXPECT_EQ(OrderedJSON::decodeStringText(invalid), std::nullopt) << invalid;
}

TEST(OrderedJSON, StopsWritingAtTheLimitInsteadOfFillingTheMemory) {
  // The indent of the second line comes back before each of the elements, once per level.
  std::string text = "{\n" + std::string(10'000, ' ') + "\"a\":[1";
  for (int i = 0; i < 10'000; ++i) text += ",1";
  const auto document = OrderedJSON::parse(text + "]}");
  ASSERT_TRUE(document);
  EXPECT_EQ(document->root.serialized(document->style, 5'000'000), std::nullopt);

  // The text is 8 bytes long with its last line break, so a limit of exactly the size still
  // passes.
  const auto small = OrderedJSON::parse("[\n  1\n]\n");
  EXPECT_TRUE(small->root.serialized(small->style, 8));
  EXPECT_FALSE(small->root.serialized(small->style, 7));
}
