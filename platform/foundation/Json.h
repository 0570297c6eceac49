#pragma once

#include <concepts>
#include <cstdint>
#include <expected>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

class Json;
struct JsonMember;

/// Why a text is no JSON, or why a value is not what a record needs.
struct JsonError {
  std::string problem;     ///< "expected ',' or '}'"
  std::string place = {};  ///< "line 3, column 14", or "entries[2].sizeBytes"; empty for the whole.

  /// Both, for people who mend the file.
  std::string message() const { return place.empty() ? problem : place + ": " + problem; }

  /// The same error as seen from one level further out, where it lies in `member`: a key or "[3]".
  JsonError in(std::string_view member) &&;

  bool operator==(const JsonError&) const = default;
};

/// How a value is written. Keys always stand in byte order, numbers never follow the locale, and
/// letters outside ASCII stay as they are.
struct JsonStyle {
  bool pretty = false;        ///< One member or element a line, indented by two spaces.
  bool escapesSlash = false;  ///< "/" as "\/".
  size_t depth = 0;           ///< How deep it will stand in a pretty text that it becomes a part of.
};

/// The members of a JSON object, in byte order of their keys.
class JsonObject {
 public:
  JsonObject();
  /// In any order; of two equal keys the last one counts.
  JsonObject(std::initializer_list<JsonMember> members);
  explicit JsonObject(std::vector<JsonMember> members);
  JsonObject(const JsonObject&);
  JsonObject(JsonObject&&) noexcept;
  JsonObject& operator=(const JsonObject&);
  JsonObject& operator=(JsonObject&&) noexcept;
  ~JsonObject();

  size_t size() const;
  const JsonMember* begin() const;
  const JsonMember* end() const;

  /// The value under `key`, null included, or nothing.
  const Json* find(std::string_view key) const;
  Json* find(std::string_view key);
  /// The value under `key`, made as null when it was missing.
  Json& operator[](std::string_view key);
  void erase(std::string_view key);

 private:
  std::vector<JsonMember> members_;
};

/// A JSON value.
///
/// Texts are bytes. Valid JSON is UTF-8, but file names need not be: a byte that is no UTF-8 is
/// written as the lone surrogate U+DC80 to U+DCFF ("\udcff" for 0xFF), which other readers accept
/// as well, and comes back as that byte. Every other lone surrogate reads as U+FFFD.
class Json {
 public:
  enum class Kind { null, boolean, integer, fraction, text, array, object };
  using Array = std::vector<Json>;

  Json() = default;
  Json(std::same_as<bool> auto value) : value_(value) {}
  Json(std::integral auto value)
    requires(!std::same_as<decltype(value), bool>)
  {
    if (std::in_range<std::int64_t>(value)) {
      value_ = static_cast<std::int64_t>(value);
    } else {
      value_ = static_cast<std::uint64_t>(value);
    }
  }
  Json(double value) : value_(value) {}
  Json(std::string value) : value_(std::move(value)) {}
  Json(std::string_view value) : value_(std::string(value)) {}
  Json(const char* value) : value_(std::string(value)) {}
  Json(Array value) : value_(std::move(value)) {}
  Json(JsonObject value) : value_(std::move(value)) {}

  /// How the value was spelled: 20 is an integer, 20.0 and 2e1 are fractions.
  Kind kind() const;
  bool isNull() const { return std::holds_alternative<std::monostate>(value_); }

  // Strict reads: nothing when the value is of another kind. Numbers, Booleans and texts never
  // stand in for one another.

  std::optional<bool> boolean() const;
  /// A whole number that fits: 20 and 20.0, but not 14.5, "14" or true.
  template <std::integral Integer>
  std::optional<Integer> integer() const {
    if (auto number = signedInteger(); number && std::in_range<Integer>(*number))
      return static_cast<Integer>(*number);
    if (auto number = unsignedInteger(); number && std::in_range<Integer>(*number))
      return static_cast<Integer>(*number);
    return std::nullopt;
  }
  /// Any number.
  std::optional<double> number() const;
  const std::string* text() const { return std::get_if<std::string>(&value_); }
  const Array* array() const { return std::get_if<Array>(&value_); }
  Array* array() { return std::get_if<Array>(&value_); }
  const JsonObject* object() const { return std::get_if<JsonObject>(&value_); }
  JsonObject* object() { return std::get_if<JsonObject>(&value_); }
  /// The value under `key` when this is an object that has it, and it isn't null.
  const Json* member(std::string_view key) const;

  /// Reads exactly one value with white space around it, nested at most `depth` levels. Of two
  /// equal keys the last one counts. Bytes that are no UTF-8 and numbers that no `double` can hold
  /// are refused.
  static std::expected<Json, JsonError> parse(std::string_view text, int depth = 512);
  /// Reads back equal and of the same kinds: a fraction always has its point ("1700000000.0").
  /// Fails when a number is infinite or no number at all: JSON has no word for it.
  std::expected<std::string, JsonError> write(JsonStyle style = {}) const;

  /// Equal by content: 1 equals 1.0.
  friend bool operator==(const Json& left, const Json& right);

 private:
  std::optional<std::int64_t> signedInteger() const;
  std::optional<std::uint64_t> unsignedInteger() const;

  /// An unsigned number stands here only when it doesn't fit a signed one.
  std::variant<std::monostate, bool, std::int64_t, std::uint64_t, double, std::string, Array, JsonObject>
      value_;
};

struct JsonMember {
  std::string key;
  Json value;
};
