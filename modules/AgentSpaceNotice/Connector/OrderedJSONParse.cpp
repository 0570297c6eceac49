/*
 * Turns the bytes of a file into a value tree and works out its layout. The parser goes through
 * the text once with a single position and keeps unfinished objects and arrays on a stack of its
 * own. A finished value goes to the innermost of them, which becomes a value in turn when it
 * closes. Decoding a single text uses the same string reader, so both accept the same escapes.
 * UTF-8 is checked before parsing, as the parser does not do it.
 */
#include <algorithm>
#include <charconv>
#include <unordered_set>

#include "AgentSpaceNotice/Connector/OrderedJSON.h"
#include "foundation/Utf8.h"

namespace {

using Problem = OrderedJSON::ParseError::Problem;

// Limits the containers open at one time, so a 513th level fails even when it is empty. Destroying
// or copying the finished tree does recurse, and this bounds that too.
constexpr size_t maximumDepth = 512;

/// What an escape stands for, and how many bytes it takes.
struct Escape {
  char32_t codePoint;
  size_t length;
};

std::optional<char32_t> readUnicodeEscape(std::string_view text) {
  std::uint16_t value = 0;
  if (text.size() < 6 || !text.starts_with("\\u")) return std::nullopt;
  const char* end = text.data() + 6;
  if (std::from_chars(text.data() + 2, end, value, 16).ptr != end) return std::nullopt;
  return value;
}

/// The escape that `text` begins with.
std::optional<Escape> readEscape(std::string_view text) {
  constexpr std::string_view letters = "\"\\/bfnrt", meanings = "\"\\/\b\f\n\r\t";
  const size_t letter = text.size() < 2 ? std::string_view::npos : letters.find(text[1]);
  if (letter != std::string_view::npos) return Escape{static_cast<char32_t>(meanings[letter]), 2};

  const auto first = readUnicodeEscape(text);
  if (!first || (*first >= 0xDC00 && *first <= 0xDFFF)) return std::nullopt;
  if (*first < 0xD800 || *first > 0xDFFF) return Escape{*first, 6};
  const auto second = readUnicodeEscape(text.substr(6));
  if (!second || *second < 0xDC00 || *second > 0xDFFF) return std::nullopt;
  return Escape{(*first - 0xD800) * 0x400 + (*second - 0xDC00) + 0x10000, 12};
}

/// Reads without recursion, so that a deep file needs no deep stack. The first problem met ends it:
/// every step then gives nothing and leaves the reason in `error_`.
class OrderedJSONParser {
 public:
  explicit OrderedJSONParser(std::string_view text) : text_(text) {}

  // For `[1,2]` the first read opens the array and gives nothing, 1 is added and the comma asks
  // for more, then 2 is added and the bracket gives the whole array. With no container left open,
  // that is the root.
  std::expected<OrderedJSON, OrderedJSON::ParseError> parse() {
    std::optional<OrderedJSON> value;
    while (!value && !error_) {
      value = readValue();
      while (value && !open_.empty()) value = addToContainer(*std::move(value));
    }
    skipWhitespace();
    if (!error_ && at_ < text_.size()) fail(at_);
    if (error_) return std::unexpected(*error_);
    return *std::move(value);
  }

  struct StringText {
    std::string decoded, raw;
  };
  std::optional<StringText> readString() {
    if (!take('"')) return fail(at_);
    const size_t start = at_;
    std::string decoded;
    while (!take('"')) {
      // Stops at an unclosed text or a raw control character. Without the cast, bytes from 0x80 up
      // would be negative where `char` is signed, and be refused as well.
      if (at_ == text_.size() || static_cast<unsigned char>(text_[at_]) < 0x20) return fail(at_);
      if (text_[at_] != '\\') {
        decoded += text_[at_++];
        continue;
      }
      const auto escape = readEscape(text_.substr(at_));
      if (!escape) return fail(at_);
      appendUtf8(decoded, escape->codePoint);
      at_ += escape->length;
    }
    // The position is already behind the closing quote, hence the `- 1`.
    return StringText{std::move(decoded), std::string(text_.substr(start, at_ - 1 - start))};
  }

  bool isAtEnd() const { return at_ == text_.size(); }

 private:
  struct OpenContainer {
    bool isObject;
    OrderedJSON::Array elements = {};
    OrderedJSON::Object members = {};
    std::unordered_set<std::string> seenKeys = {};
    StringText pendingKey = {};  ///< Waits for its value.
  };

  /// A whole value, or nothing when it opened a container, whose first value comes next.
  std::optional<OrderedJSON> readValue() {
    skipWhitespace();
    // The end of the text falls to `readNumber` like any unexpected byte, and fails there.
    switch (at_ < text_.size() ? text_[at_] : '\0') {
      case '{':
        return openContainer(true);
      case '[':
        return openContainer(false);
      case 't':
        return readLiteral("true", OrderedJSON(true));
      case 'f':
        return readLiteral("false", OrderedJSON(false));
      case 'n':
        return readLiteral("null", OrderedJSON());
      case '"': {
        auto text = readString();
        if (!text) return std::nullopt;
        return OrderedJSON(OrderedJSON::RawString{std::move(text->raw)});
      }
      default:
        return readNumber();
    }
  }

  std::optional<OrderedJSON> openContainer(bool isObject) {
    if (open_.size() == maximumDepth) return fail(at_);
    ++at_;
    skipWhitespace();
    // An empty container is finished here and never goes on the stack. A closing bracket is thus
    // not accepted where a value is due, which is what refuses `[1,]`.
    if (take(isObject ? '}' : ']'))
      return isObject ? OrderedJSON(OrderedJSON::Object()) : OrderedJSON(OrderedJSON::Array());
    open_.push_back({isObject});
    if (isObject) readKey();
    return std::nullopt;
  }

  /// Hands `value` to the innermost container; gives that one when it ends here.
  std::optional<OrderedJSON> addToContainer(OrderedJSON value) {
    OpenContainer& container = open_.back();
    if (container.isObject) {
      container.members.emplace_back(std::move(container.pendingKey.decoded),
                                     std::move(container.pendingKey.raw), std::move(value));
    } else {
      container.elements.push_back(std::move(value));
    }
    skipWhitespace();
    if (take(',')) {
      if (container.isObject) readKey();
      return std::nullopt;
    }
    if (!take(container.isObject ? '}' : ']')) return fail(at_);
    OrderedJSON finished = container.isObject ? OrderedJSON(std::move(container.members))
                                              : OrderedJSON(std::move(container.elements));
    // Ends the life of `container`, so its contents have to be moved out before.
    open_.pop_back();
    return finished;
  }

  void readKey() {
    skipWhitespace();
    auto key = readString();
    if (!key) return;
    OpenContainer& object = open_.back();
    if (!object.seenKeys.insert(key->decoded).second) {
      fail(at_, Problem::duplicateKey);
      return;
    }
    object.pendingKey = *std::move(key);
    skipWhitespace();
    if (!take(':')) fail(at_);
  }

  std::optional<OrderedJSON> readLiteral(std::string_view literal, OrderedJSON value) {
    if (!text_.substr(at_).starts_with(literal)) return fail(at_);
    at_ += literal.size();
    return value;
  }

  std::optional<OrderedJSON> readNumber() {
    const size_t start = at_;
    take('-');
    // After a leading zero no more digits are taken: in `012` the rest is left over, and the next
    // step refuses it.
    if (!take('0') && !takeDigits()) return fail(at_);
    if (take('.') && !takeDigits()) return fail(at_);
    if (take('e') || take('E')) {
      if (!take('+')) take('-');
      if (!takeDigits()) return fail(at_);
    }
    return OrderedJSON(OrderedJSON::RawNumber{std::string(text_.substr(start, at_ - start))});
  }

  void skipWhitespace() { at_ = std::min(text_.find_first_not_of(" \t\n\r", at_), text_.size()); }

  bool take(char expected) {
    if (at_ == text_.size() || text_[at_] != expected) return false;
    ++at_;
    return true;
  }

  bool takeDigits() {
    const size_t start = at_;
    at_ = std::min(text_.find_first_not_of("0123456789", at_), text_.size());
    return at_ > start;
  }

  // Returns `nullopt` so that a step can record the problem and give nothing in one statement.
  std::nullopt_t fail(size_t offset, Problem problem = Problem::invalid) {
    error_ = {problem, problem == Problem::invalid ? static_cast<std::int64_t>(offset) : 0};
    return std::nullopt;
  }

  std::string_view text_;
  size_t at_ = 0;
  std::vector<OpenContainer> open_;
  std::optional<OrderedJSON::ParseError> error_;
};

/// The white space that the first indented line begins with.
std::string indentOf(std::string_view text) {
  // Runs on text that has parsed, where no string holds a raw line feed, so each one found is
  // layout. Blank lines are passed over, even those with spaces in them.
  for (size_t lineFeed = text.find('\n'); lineFeed != std::string_view::npos;
       lineFeed = text.find('\n', lineFeed + 1)) {
    const size_t start = lineFeed + 1, end = text.find_first_not_of(" \t", start);
    if (end == std::string_view::npos) break;
    if (end > start && text[end] != '\r' && text[end] != '\n')
      return std::string(text.substr(start, end - start));
  }
  return OrderedJSON::Style().indent;
}

OrderedJSON::Style styleOf(std::string_view text) {
  // The first line feed decides for the whole file; without one, the style gets a plain `\n`.
  const size_t lineFeed = text.find('\n');
  const bool hasCarriageReturns =
      lineFeed != std::string_view::npos && lineFeed > 0 && text[lineFeed - 1] == '\r';
  return {indentOf(text), hasCarriageReturns ? "\r\n" : "\n", text.ends_with('\n')};
}

}  // namespace

std::expected<OrderedJSON::Document, OrderedJSON::ParseError> OrderedJSON::parse(std::string_view bytes) {
  // Comes before the UTF-8 check, which these bytes would pass, only to fail in the parser as
  // `invalid`.
  if (bytes.starts_with("\xEF\xBB\xBF")) return std::unexpected(ParseError{Problem::byteOrderMark});
  if (!isValidUtf8(bytes)) return std::unexpected(ParseError{Problem::notUTF8});
  auto root = OrderedJSONParser(bytes).parse();
  if (!root) return std::unexpected(root.error());
  return Document{*std::move(root), styleOf(bytes)};
}

std::optional<std::string> OrderedJSON::decodeStringText(std::string_view raw) {
  const std::string quoted = '"' + std::string(raw) + '"';
  OrderedJSONParser parser(quoted);
  auto text = parser.readString();
  // A bare quote in `raw` ends the text early: `a"b` reads as `a` with bytes left over, so it
  // gives nothing.
  if (!text || !parser.isAtEnd()) return std::nullopt;
  return std::move(text->decoded);
}
