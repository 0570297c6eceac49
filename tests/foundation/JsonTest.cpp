#include <cmath>
#include <gtest/gtest.h>
#include <limits>
#include <random>

#include "foundation/Json.h"

using Kind = Json::Kind;

namespace {

Json parsed(std::string_view text) {
  auto json = Json::parse(text);
  EXPECT_TRUE(json) << text << "\n" << (json ? "" : json.error().message());
  return json ? *std::move(json) : Json();
}

std::string written(const Json& json, JsonStyle style = {}) {
  return json.write(style).value();
}

/// A value of any kind, down to `depth` levels, with the awkward ones more often than others.
Json randomJson(std::mt19937_64& random, int depth) {
  auto randomText = [&] {
    static constexpr std::string_view pieces[] = {"a", "/",  "\\",         "\"",   "\n",           "\x01",
                                                  "é", "한", "\U0001F600", "\xFF", "\xED\xA0\x80", "\xC3"};
    std::string text;
    for (auto count = random() % 6; count > 0; --count) text += pieces[random() % std::size(pieces)];
    return text;
  };
  switch (random() % (depth > 0 ? 9 : 6)) {
    case 0:
      return {};
    case 1:
      return random() % 2 == 0;
    case 2:
      return static_cast<std::int64_t>(random()) >> random() % 64;
    case 3:
      return random();
    case 4: {
      const auto number = std::bit_cast<double>(random());
      return std::isfinite(number) ? number : 700000000.0;
    }
    case 5:
      return randomText();
    case 6:
    case 7: {
      JsonObject object;
      for (auto count = random() % 5; count > 0; --count)
        object[randomText()] = randomJson(random, depth - 1);
      return object;
    }
    default: {
      Json::Array array;
      for (auto count = random() % 5; count > 0; --count) array.push_back(randomJson(random, depth - 1));
      return array;
    }
  }
}

}  // namespace

TEST(Json, RefusesWhatIsNoJsonAndSaysWhere) {
  const struct {
    std::string_view text, error;
  } cases[] = {
      {"", "line 1, column 1: expected a value"},
      {"  ", "line 1, column 3: expected a value"},
      {"{\"a\": 1,\n \"é\": tru}", "line 2, column 7: expected a value"},
      {"[1,]", "line 1, column 4: expected a value"},
      {"{\"a\": 1,}", "line 1, column 9: expected a key in quotes"},
      {"{\"a\" 1}", "line 1, column 6: expected ':'"},
      {"[1 2]", "line 1, column 4: expected ',' or ']'"},
      {"{\"a\": 1", "line 1, column 8: expected ',' or '}'"},
      {"1 2", "line 1, column 3: expected nothing after the value"},
      {"01", "line 1, column 2: a number can't begin with 0"},
      {"1.", "line 1, column 3: expected a digit"},
      {"1e+", "line 1, column 4: expected a digit"},
      {"-", "line 1, column 1: expected a value"},
      {"+1", "line 1, column 1: expected a value"},
      {"NaN", "line 1, column 1: expected a value"},
      {"1e400", "line 1, column 1: a number out of range"},
      {"\"a", "line 1, column 3: a text without its closing quote"},
      {"\"\\\"", "line 1, column 4: a text without its closing quote"},
      {"\"\\", "line 1, column 3: an unknown escape"},
      {"\"\\x41\"", "line 1, column 3: an unknown escape"},
      {"\"\\u12g4\"", "line 1, column 3: expected four hexadecimal digits"},
      {"\"\\u-123\"", "line 1, column 3: expected four hexadecimal digits"},
      {"\"\\u12", "line 1, column 3: expected four hexadecimal digits"},
      {"\"a\nb\"", "line 1, column 3: a control character inside a text"},
      {std::string_view("1\0", 2), "line 1, column 2: expected nothing after the value"},
      {std::string_view("\"\\\0\"", 4), "line 1, column 3: an unknown escape"},
      {"\"\xFF\"", "line 1, column 3: a text before this point is no valid UTF-8"},
      {"\xEF\xBB\xBF{}", "line 1, column 1: expected a value"},
  };
  for (const auto& [text, error] : cases) {
    auto json = Json::parse(text);
    ASSERT_FALSE(json) << text;
    EXPECT_EQ(json.error().message(), error) << text;
  }
}

TEST(Json, StopsAtItsDepthInsteadOfExhaustingTheStack) {
  const std::string nested = std::string(512, '[') + std::string(512, ']');
  EXPECT_TRUE(Json::parse(nested));
  EXPECT_FALSE(Json::parse("[" + nested + "]"));
  EXPECT_FALSE(Json::parse(std::string(8 << 20, '[')));
  EXPECT_FALSE(Json::parse("[{\"a\": 1}]", 1));
  EXPECT_TRUE(Json::parse("[[], [], {}]", 2));
}

TEST(Json, NeverTakesOneKindForAnother) {
  for (const char* text :
       {"true", "\"14\"", "14.5", "null", "[]", "9223372036854775808", "-9223372036854775809", "1e19"})
    EXPECT_EQ(parsed(text).integer<std::int64_t>(), std::nullopt) << text;
  for (const char* text : {"-1", "18446744073709551616", "2e19"})
    EXPECT_EQ(parsed(text).integer<std::uint64_t>(), std::nullopt) << text;
  EXPECT_EQ(parsed("4294967296").integer<std::uint32_t>(), std::nullopt);
  EXPECT_EQ(parsed("18446744073709551615").integer<std::uint64_t>(), UINT64_MAX);
  EXPECT_EQ(parsed("-9223372036854775808").integer<std::int64_t>(), INT64_MIN);
  EXPECT_EQ(parsed("20.0").integer<int>(), 20);
  EXPECT_EQ(parsed("2e1").kind(), Kind::fraction);
  EXPECT_EQ(parsed("20").kind(), Kind::integer);
  EXPECT_EQ(parsed("20").number(), 20.0);
  EXPECT_EQ(parsed("1").boolean(), std::nullopt);
  EXPECT_EQ(parsed("true").number(), std::nullopt);
  EXPECT_EQ(parsed("{\"a\": null}").member("a"), nullptr);
}

TEST(Json, KeepsTheBytesOfNamesThatAreNoText) {
  const std::string name = "a\xFF/\xED\xA0\x80\xC3";
  EXPECT_EQ(written(name), R"("a\udcff/\udced\udca0\udc80\udcc3")");
  EXPECT_EQ(*parsed(written(name)).text(), name);
  EXPECT_EQ(*parsed(R"("\uD83D\uDE00 \ud83d \ude00 \ud83d\ud83d\ude00 \ud83dx")").text(),
            "\U0001F600 \uFFFD \uFFFD \uFFFD\U0001F600 \uFFFDx");
}

TEST(Json, CountsTheLastOfTwoEqualKeys) {
  EXPECT_EQ(written(parsed(R"({"b": 1, "a": 2, "b": 3, "a": 4, "b": 5})")), R"({"a":4,"b":5})");
}

TEST(Json, KeepsObjectsInOrderWhileTheyChange) {
  JsonObject object = {{"b", 1}, {"a", 2}};
  object["c"] = 3;
  object["aa"] = 4;
  object["b"] = "new";
  object.erase("a");
  object.erase("missing");
  EXPECT_EQ(written(object), R"({"aa":4,"b":"new","c":3})");
}

TEST(Json, WritesEachStyle) {
  const Json json =
      JsonObject{{"é/", Json::Array{1, 2.0, "a\tb\x7F\x1F/"}}, {"B", Json::Array()}, {"a", JsonObject()}};
  EXPECT_EQ(written(json), "{\"B\":[],\"a\":{},\"é/\":[1,2.0,\"a\\tb\x7F\\u001f/\"]}");
  EXPECT_EQ(
      written(json, {.pretty = true, .escapesSlash = true}),
      "{\n  \"B\": [],\n  \"a\": {},\n  \"é\\/\": [\n    1,\n    2.0,\n    \"a\\tb\x7F\\u001f\\/\"\n  ]\n}");
  EXPECT_EQ(written(Json::Array{1}, {.pretty = true, .depth = 2}), "[\n      1\n    ]");
}

TEST(Json, FailsOnNumbersThatJsonHasNoWordFor) {
  const Json json = JsonObject{{"entries", Json::Array{1, JsonObject{{"date", std::nan("")}}}}};
  EXPECT_EQ(json.write().error().place, "entries[1].date");
  EXPECT_FALSE(Json(std::numeric_limits<double>::infinity()).write());
}

TEST(Json, ComparesNumbersByValue) {
  EXPECT_EQ(parsed("[1, {\"a\": 2.0}]"), parsed("[1.0, {\"a\": 2}]"));
  EXPECT_EQ(parsed("1e19"), parsed("10000000000000000000"));
  EXPECT_NE(parsed("9007199254740993"), parsed("9007199254740992.0"));
  EXPECT_NE(parsed("1"), parsed("true"));
  EXPECT_NE(parsed("0"), Json());
  EXPECT_NE(parsed("{\"a\": 1}"), parsed("{\"b\": 1}"));
}

TEST(Json, ReadsBackWhatItWrote) {
  std::mt19937_64 random(20260101);
  for (int round = 0; round < 3000; ++round) {
    const Json json = randomJson(random, 4);
    const JsonStyle style = {.pretty = random() % 2 == 0, .escapesSlash = random() % 2 == 0};
    const std::string text = written(json, style);
    const Json again = parsed(text);
    ASSERT_EQ(again, json) << text;
    ASSERT_EQ(written(again, style), text);
  }
}

TEST(Json, SurvivesDamagedDocuments) {
  std::mt19937_64 random(20260102);
  static constexpr std::string_view marks = "{}[]\",:\\u0dD8e-+.1 \n\0\xC3\xFF";
  size_t readable = 0;
  for (int round = 0; round < 20000; ++round) {
    std::string text = written(randomJson(random, 3), {.pretty = random() % 2 == 0});
    for (auto count = 1 + random() % 3; count > 0 && !text.empty(); --count) {
      const size_t at = random() % text.size();
      switch (random() % 4) {
        case 0:
          text[at] = marks[random() % marks.size()];
          break;
        case 1:
          text.insert(at, 1, marks[random() % marks.size()]);
          break;
        case 2:
          text.erase(at, 1 + random() % 4);
          break;
        default:
          text.resize(at);
      }
    }
    // Exactly as long as the text, so that the sanitizers see a read beyond its end.
    const std::vector<char> bytes(text.begin(), text.end());
    const auto json = Json::parse({bytes.data(), bytes.size()});
    if (!json) continue;
    ++readable;
    ASSERT_EQ(parsed(written(*json)), *json) << text;
  }
  EXPECT_GT(readable, 1000u);
}
