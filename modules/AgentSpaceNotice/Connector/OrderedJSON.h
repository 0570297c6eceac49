#pragma once

#include <cstdint>
#include <expected>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

/// A JSON value that remembers how it was written, for settings files that people edit by hand.
///
/// Members keep their order, and every key, text and number its spelling, so that a file whose
/// layout is the usual one (an item a line) comes back byte for byte:
///
///     auto file = OrderedJSON::parse(bytes);
///     file->root.object()->push_back(OrderedJSON::Member("hooks", OrderedJSON::Object()));
///     auto changed = file->root.serialized(file->style);
///
/// Texts are compared by their exact code points, never by what they look like.
class OrderedJSON {
 public:
  struct Member;
  using Object = std::vector<Member>;
  using Array = std::vector<OrderedJSON>;

  /// A text or number as it stands in the file; a text is without its quotes, escapes untouched.
  struct RawString {
    std::string text;
    bool operator==(const RawString&) const = default;
  };
  struct RawNumber {
    std::string text;
    bool operator==(const RawNumber&) const = default;
  };

  /// How a file is laid out. The default is that of a new file.
  struct Style {
    std::string indent = "  ";
    std::string newline = "\n";
    bool endsWithNewline = true;

    bool operator==(const Style&) const = default;
  };

  struct ParseError {
    enum class Problem { invalid, duplicateKey, notUTF8, byteOrderMark };
    Problem problem;
    /// For `invalid`, the byte at which reading failed.
    std::int64_t offset = 0;

    bool operator==(const ParseError&) const = default;
  };

  struct Document;

  /// Null.
  OrderedJSON();
  explicit OrderedJSON(bool value);
  explicit OrderedJSON(RawNumber number);
  explicit OrderedJSON(RawString string);
  explicit OrderedJSON(Array elements);
  explicit OrderedJSON(Object members);
  OrderedJSON(const OrderedJSON&);
  OrderedJSON(OrderedJSON&&) noexcept;
  OrderedJSON& operator=(const OrderedJSON&);
  OrderedJSON& operator=(OrderedJSON&&) noexcept;
  ~OrderedJSON();

  /// A text value that says `text`.
  static OrderedJSON string(std::string_view text);

  /// Reads a whole file and its style. Nothing is ever repaired or skipped: a comment, a trailing
  /// comma, a byte-order mark, a repeated key or an empty file is an error.
  static std::expected<Document, ParseError> parse(std::string_view bytes);

  /// The value with an item a line, or nothing when that takes more than `limit` bytes: a deep
  /// file with a wide indent can grow a million times.
  std::optional<std::string> serialized(const Style& style,
                                        size_t limit = std::numeric_limits<size_t>::max()) const;

  // Nothing when the value is of another kind.

  const Object* object() const;
  Object* object();
  const Array* array() const;
  Array* array();
  bool isNumber() const;
  /// What a text says, escapes resolved.
  std::optional<std::string> stringValue() const;
  /// The value under `key`, however the file spells it.
  const OrderedJSON* value(std::string_view key) const;
  OrderedJSON* value(std::string_view key);

  /// `text` as it stands between quotes: only what must be escaped is.
  static std::string escapedStringText(std::string_view text);
  /// What `raw` says between quotes, or nothing when it can't stand there.
  static std::optional<std::string> decodeStringText(std::string_view raw);

  /// Equal in order and spelling too.
  friend bool operator==(const OrderedJSON& left, const OrderedJSON& right);

 private:
  friend class OrderedJSONWriter;
  std::variant<std::monostate, bool, RawNumber, RawString, Array, Object> value_;
};

struct OrderedJSON::Member {
  std::string key;     ///< What the key says,
  std::string rawKey;  ///< and how the file spells it.
  OrderedJSON value;

  /// A new member, spelled the usual way.
  Member(std::string_view name, OrderedJSON content);
  /// A member as read.
  Member(std::string name, std::string spelling, OrderedJSON content);

  bool operator==(const Member&) const = default;
};

struct OrderedJSON::Document {
  OrderedJSON root;
  Style style;
};
