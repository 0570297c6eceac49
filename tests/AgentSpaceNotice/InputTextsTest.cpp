#include <gtest/gtest.h>

#include "AgentSpaceNotice/Hook/InputTexts.h"
#include "foundation/Json.h"
#include "testsupport/Mutator.h"

namespace {

/// The text under "id" as it was read, or why there is none.
std::string idIn(std::string_view text) {
  const auto texts = readInputTexts(text, {"id"});
  if (!texts) return "refused";
  return texts->contains("id") ? texts->at("id").value_or("no text") : "missing";
}

std::string repeated(std::string_view text, int count) {
  std::string result;
  while (count-- > 0) result += text;
  return result;
}

}  // namespace

TEST(InputTexts, TakesTheOnesAskedForWhateverStandsBeside) {
  const std::pair<std::string, std::string_view> cases[] = {
      {R"({"id": "a"})", "a"},
      {R"( { "x" : [ {} , [ ] , { "id" : 1 } ] , "id" : "a" , "y" : -1.5E+3 } )", "a"},
      {R"({"i\u0064": "a", "id": "b"})", "b"},
      {R"({"x": "\ud83d", "y": "\"}", "id": "a"})", "a"},
      {"{\"x\": \"\xFF\xFE\n\", \"\xFF\": 1e999, \"id\": \"a\"}", "a"},
      {R"({"id": "\ud83d"})", "\uFFFD"},
      {"{\"id\": \"\xFF\"}", "no text"},
      {R"({"id": null})", "no text"},
      {R"({"id": {"id": "a"}})", "no text"},
      {"{}", "missing"},
      {"{\"x\": " + repeated("[", 2'000'000) + repeated("]", 2'000'000) + ", \"id\": \"a\"}", "a"},
      {"{\"x\": " + repeated("{\"x\":", 500'000) + "1" + repeated("}", 500'000) + ", \"id\": \"a\"}", "a"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(idIn(text), expected) << text.substr(0, 80);
}

TEST(InputTexts, RefusesWhatIsNoObject) {
  for (const std::string& text : {
           std::string(),
           std::string("[]"),
           std::string("\"id\""),
           std::string("{"),
           std::string(R"({"id": "a")"),
           std::string(R"({"id": "a",})"),
           std::string(R"({"id": "a"} x)"),
           std::string(R"({"id": "a" "x": 1})"),
           std::string(R"({"id" "a"})"),
           std::string(R"({"id": })"),
           std::string(R"({id: "a"})"),
           std::string(R"({"x": [1 2], "id": "a"})"),
           std::string(R"({"x": [1,], "id": "a"})"),
           std::string(R"({"x": [{]}, "id": "a"})"),
           std::string(R"({"x": {"y"}, "id": "a"})"),
           std::string(R"({"x": "\)"),
           std::string("{\0\"\0i\0d\0", 8),
           repeated("{\"x\":", 2'000'000),
           repeated("[", 2'000'000),
       })
    EXPECT_EQ(idIn(text), "refused") << text.substr(0, 80);
}

TEST(InputTexts, AgreesWithTheFullReaderOnWhateverBothRead) {
  const std::string document =
      R"({"id": "a\u00e9", "x": [1, -2.5e3, {"id": null, "y": "\"\\"}, [[], {}]],
 "cwd": "/a/b", "z": true, "id": {"deep": [false]}, "": ""})";
  size_t read = 0;
  for (size_t round = 0; round < Mutator::rounds(30'000); ++round) {
    Mutator mutator(round, {"\"", "\\", "{", "}", "[", "]", ",", ":", "\"id\":", "\\u0069", "null"});
    const std::string text = mutator.damaged(document);
    const auto texts = readInputTexts(text, {"id", "cwd"});
    const auto whole = Json::parse(text);
    if (!whole || !whole->object()) continue;
    ++read;
    ASSERT_TRUE(texts) << text;
    for (const char* key : {"id", "cwd"}) {
      const Json* expected = whole->object()->find(key);
      ASSERT_EQ(texts->contains(key), expected != nullptr) << text;
      if (expected) {
        ASSERT_EQ(texts->at(key), expected->text() ? std::optional(*expected->text()) : std::nullopt) << text;
      }
    }
  }
  EXPECT_GT(read, 0u);
}
