/*
 * Checks the mapping between C++ structs and JSON that each type describes in fields(), and enums
 * in enumNames or numberedCases. The constants report and reportText are two forms of the same
 * value: one test converts them both ways, another spoils the text in one place at a time and
 * expects an error that names the path to it. The other tests cover null and unknown keys, lenient
 * fields, numbered enums and hashing.
 */
#include <gtest/gtest.h>

#include "foundation/Record.h"

namespace {

enum class Safety { safe, caution };
// The names carry no enumerators, so they are matched by position and must stay in the order of
// the declaration.
constexpr auto enumNames(Safety) {
  return caseNames("safe", "caution");
}

enum class Level { normal = 1, warning = 2, critical = 4 };
// Lists the cases whose numbers may be read; 3 lies between two of them and is still refused.
constexpr auto numberedCases(Level) {
  return std::array{Level::normal, Level::warning, Level::critical};
}

struct Item {
  Path url;
  std::int64_t sizeBytes = 0;
  std::optional<Date> modified = {};

  static constexpr auto fields() {
    return recordFields(field("url", &Item::url), field("sizeBytes", &Item::sizeBytes),
                        field("modified", &Item::modified));
  }
  bool operator==(const Item&) const = default;
};

struct Report {
  Uuid id;
  Safety safety = Safety::safe;
  std::vector<Item> items;
  std::map<std::string, bool> flags;
  Data bookmark;

  static constexpr auto fields() {
    return recordFields(field("id", &Report::id), field("safety", &Report::safety),
                        field("items", &Report::items), field("flags", &Report::flags),
                        field("bookmark", &Report::bookmark));
  }
  bool operator==(const Report&) const = default;
};

// The values are hard to keep: 5000000000 needs more than 32 bits, 0.1 + 0.2 needs 17 digits to
// come back exactly, \xFF isn't valid UTF-8, and the second item has no date.
const Report report = {.id = *Uuid::parse("c56a4180-65aa-42ec-a945-5fd21dec0538"),
                       .safety = Safety::caution,
                       .items = {{Path("/a b/\xFF"), 5000000000, Date{0.1 + 0.2}}, {Path("/c"), -1}},
                       .flags = {{"isCancelled", true}},
                       .bookmark = {"\x01\xFF"}};

// The keys stand in alphabetical order, not in that of fields(), an absent date leaves out its
// key, and the id given in small letters is written in capitals.
constexpr std::string_view reportText =
    R"({"bookmark":"Af8=","flags":{"isCancelled":true},"id":"C56A4180-65AA-42EC-A945-5FD21DEC0538",)"
    R"("items":[{"modified":0.30000000000000004,"sizeBytes":5000000000,"url":"file:///a%20b/%FF"},)"
    R"({"sizeBytes":-1,"url":"file:///c"}],"safety":"caution"})";

}  // namespace

TEST(Record, ReadsBackEachBitOfWhatItWrote) {
  EXPECT_EQ(toJson(report).write(), reportText);
  EXPECT_EQ(fromJson<Report>(Json::parse(reportText).value()), report);
}

TEST(Record, FailsWholeAndSaysWhere) {
  const struct {
    std::string_view old, replacement, error;
  } cases[] = {
      {"5000000000", "1.5", "items[0].sizeBytes: expected a whole number that fits"},
      {"5000000000", "true", "items[0].sizeBytes: expected a whole number that fits"},
      {"-1", "null", "items[1].sizeBytes: missing"},
      {"\"file:///c\"", "\"/c\"", "items[1].url: expected a file URL"},
      {"0.30000000000000004", "\"today\"", "items[0].modified: expected a date"},
      {"\"caution\"", "\"Caution\"", "safety: expected one of the known names"},
      {"true", "1", "flags.isCancelled: expected true or false"},
      {"\"Af8=\"", "\"Af8\"", "bookmark: expected Base64 data"},
      {"\"id\"", "\"ID\"", "id: missing"},
  };
  for (const auto& [old, replacement, error] : cases) {
    std::string text(reportText);
    // Only the first match is replaced, and each old text has to occur in reportText, because
    // replace throws for the npos of a failed find.
    text.replace(text.find(old), old.size(), replacement);
    const auto read = fromJson<Report>(Json::parse(text).value());
    ASSERT_FALSE(read) << text;
    EXPECT_EQ(read.error().message(), error);
  }
}

TEST(Record, TakesNullAsAbsentAndIgnoresUnknownKeys) {
  const Json json =
      Json::parse(R"({"url": "file:///c", "sizeBytes": 3.0, "modified": null, "later": []})").value();
  EXPECT_EQ(fromJson<Item>(json), (Item{Path("/c"), 3}));
}

TEST(Record, LosesOnlyALenientFieldToABadValue) {
  struct Entry {
    std::string name = {};
    std::vector<Item> items = {};

    static constexpr auto fields() {
      return recordFields(field("name", &Entry::name), lenientField("items", &Entry::items));
    }
  };
  // The last list holds one good item and one empty one: a single bad element costs the whole
  // list, while the name stays.
  for (const char* items : {"3", "null", R"([{"url": "file:///c", "sizeBytes": 3}, {}])"}) {
    const auto read =
        fromJson<Entry>(Json::parse(R"({"name": "a", "items": )" + std::string(items) + "}").value());
    ASSERT_TRUE(read) << items;
    EXPECT_TRUE(read->name == "a" && read->items.empty()) << items;
  }
}

TEST(Record, KnowsNumberedCasesOnly) {
  EXPECT_EQ(toJson(Level::critical), Json(4));
  EXPECT_EQ(fromJson<Level>(4), Level::critical);
  // The last number has 4 in its low 32 bits, so narrowing it before the comparison would turn it
  // into Level::critical.
  for (const Json& json : {Json(3), Json(0), Json("4"), Json(true), Json(4.5), Json(1LL << 34 | 4)})
    EXPECT_FALSE(fromJson<Level>(json));
}

TEST(Record, HashesEveryField) {
  const Item item = report.items[0];
  std::vector<Item> others(3, item);
  // Each copy differs from item in one field, so a hash that skipped this field would come out
  // equal.
  others[0].url = Path("/other");
  others[1].sizeBytes = 1;
  others[2].modified = std::nullopt;
  EXPECT_EQ(RecordHash()(item), RecordHash()(Item(item)));
  for (const Item& other : others) EXPECT_NE(RecordHash()(other), RecordHash()(item));
}
