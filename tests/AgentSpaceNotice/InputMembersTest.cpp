#include <gtest/gtest.h>

#include "AgentSpaceNotice/Hook/InputMembers.h"
#include "testsupport/Mutator.h"

namespace {

/// The member "id" as it was read, or "refused".
std::string idIn(std::string_view text) {
  const auto members = readMembers(text, {"id"});
  if (!members) return "refused";
  return members->find("id") ? members->find("id")->write().value() : "missing";
}

std::string repeated(std::string_view text, int count) {
  std::string result;
  while (count-- > 0) result += text;
  return result;
}

}  // namespace

TEST(InputMembers, TakesTheOnesAskedForWhateverStandsBeside) {
  const std::pair<std::string, std::string_view> cases[] = {
      {R"({"id": "a"})", R"("a")"},
      {R"( { "x" : [ {} , [ ] , { "id" : 1 } ] , "id" : "a" , "y" : -1.5E+3 } )", R"("a")"},
      {R"({"i\u0064": "a", "id": "b"})", R"("b")"},
      {R"({"x": "\ud83d", "y": "\"}", "id": "a"})", R"("a")"},
      {"{\"x\": \"\xFF\xFE\n\", \"\xFF\": 1e999, \"id\": \"a\"}", R"("a")"},
      {R"({"id": "\ud83d"})", "\"\uFFFD\""},
      {"{\"id\": \"\xFF\"}", "null"},
      {R"({"id": null})", "null"},
      {R"({"id": {"id": 5}})", R"({"id":5})"},
      {"{}", "missing"},
      {"{\"x\": " + repeated("[", 2'000'000) + repeated("]", 2'000'000) + ", \"id\": 1}", "1"},
      {"{\"x\": " + repeated("{\"x\":", 500'000) + "1" + repeated("}", 500'000) + ", \"id\": 1}", "1"},
  };
  for (const auto& [text, expected] : cases) EXPECT_EQ(idIn(text), expected) << text.substr(0, 80);
}

TEST(InputMembers, RefusesWhatIsNoObject) {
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

TEST(InputMembers, AgreesWithTheFullReaderOnWhateverBothRead) {
  const std::string document =
      R"({"id": "a\u00e9", "x": [1, -2.5e3, {"id": null, "y": "\"\\"}, [[], {}]],
 "cwd": "/a/b", "z": true, "id": {"deep": [false]}, "": ""})";
  size_t read = 0;
  for (size_t round = 0; round < Mutator::rounds(30'000); ++round) {
    Mutator mutator(round, {"\"", "\\", "{", "}", "[", "]", ",", ":", "\"id\":", "\\u0069", "null"});
    const std::string text = mutator.damaged(document);
    const auto members = readMembers(text, {"id", "cwd"});
    const auto whole = Json::parse(text);
    if (!whole || !whole->object()) continue;
    ++read;
    ASSERT_TRUE(members) << text;
    for (const char* key : {"id", "cwd"}) {
      const Json *expected = whole->object()->find(key), *found = members->find(key);
      ASSERT_EQ(expected == nullptr, found == nullptr) << text;
      if (expected) {
        ASSERT_EQ(*expected, *found) << text;
      }
    }
  }
  EXPECT_GT(read, 0u);
}
