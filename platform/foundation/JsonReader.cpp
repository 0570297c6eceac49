/*
 * Parses JSON text by recursive descent. `value` picks a function by the next byte, and objects
 * and arrays call it again for what they contain, while `at_` moves through the text and
 * `depthLeft_` limits the nesting. A fault is thrown from wherever it is noticed, and `parse` then
 * derives line and column from where `at_` stopped. So code that throws must first leave `at_` at
 * the point the message should name.
 */
#include <algorithm>
#include <charconv>

#include "foundation/Json.h"
#include "foundation/Utf8.h"

namespace {

/// Bytes that are no UTF-8 travel as these lone surrogates.
constexpr char32_t firstByteSurrogate = 0xDC80, lastByteSurrogate = 0xDCFF;
// Taking this from a surrogate gives the byte: 0xDCFF becomes 0xFF.
constexpr char32_t byteSurrogateOffset = 0xDC00;

constexpr bool isDigit(char c) {
  return c >= '0' && c <= '9';
}
constexpr bool isHighSurrogate(char32_t unit) {
  return unit >= 0xD800 && unit <= 0xDBFF;
}
constexpr bool isLowSurrogate(char32_t unit) {
  return unit >= 0xDC00 && unit <= 0xDFFF;
}

/// Reads one document. The functions throw at the first fault, which `parse` turns into an error.
class Parser {
 public:
  struct Fault {
    const char* problem;
  };

  // Keeps pointers into `text`, which must outlive the parser.
  Parser(std::string_view text, int depth)
      : start_(text.data()), at_(start_), end_(start_ + text.size()), depthLeft_(depth) {}

  Json document() {
    Json json = value();
    skipSpace();
    if (at_ != end_) throw Fault{"expected nothing after the value"};
    return json;
  }

  /// "line 3, column 14" of the point that reading has reached. Columns count characters.
  std::string place() const {
    const std::string_view before(start_, static_cast<size_t>(at_ - start_));
    const size_t lineStart = before.rfind('\n') + 1;  // 0 when there is none
    size_t column = 1;
    // Steps by whole characters, so a letter of several bytes counts as one column.
    for (size_t at = lineStart; at < before.size(); at += nextUtf8(before, at).length) ++column;
    return "line " + std::to_string(std::ranges::count(before, '\n') + 1) + ", column "
           + std::to_string(column);
  }

 private:
  Json value() {
    skipSpace();
    switch (peek()) {
      case '{':
        return object();
      case '[':
        return array();
      case '"':
        return text();
      case 't':
        return word("true", true);
      case 'f':
        return word("false", false);
      case 'n':
        return word("null", {});
      // Anything else ends up here, the end of the text included, and `number` refuses it with
      // "expected a value".
      default:
        return number();
    }
  }

  Json object() {
    enter();
    std::vector<JsonMember> members;
    // Only an empty object may close here. After a comma the loop insists on another key, so
    // {"a":1,} is refused.
    if (!closes('}')) {
      do {
        skipSpace();
        if (peek() != '"') throw Fault{"expected a key in quotes"};
        std::string key = text();
        skipSpace();
        if (peek() != ':') throw Fault{"expected ':'"};
        ++at_;
        members.push_back({std::move(key), value()});
      } while (continues('}', "expected ',' or '}'"));
    }
    ++depthLeft_;
    // Members go over in the order read, duplicates included; the constructor sorts them and lets
    // the last of equal keys win.
    return JsonObject(std::move(members));
  }

  Json array() {
    enter();
    Json::Array elements;
    if (!closes(']')) {
      do elements.push_back(value());
      while (continues(']', "expected ',' or ']'"));
    }
    ++depthLeft_;
    return elements;
  }

  void enter() {
    // Bounds the recursion, and with it the stack. With a depth of 1, "[1]" passes and "[[1]]"
    // fails at its second bracket. Callers give the level back once their bracket has closed.
    if (depthLeft_-- == 0) throw Fault{"nested too deeply"};
    ++at_;
  }

  bool closes(char bracket) {
    skipSpace();
    if (peek() != bracket) return false;
    ++at_;
    return true;
  }

  // Either takes the closing bracket and ends the loop, or takes a comma and promises another
  // item.
  bool continues(char bracket, const char* problem) {
    if (closes(bracket)) return false;
    if (peek() != ',') throw Fault{problem};
    ++at_;
    return true;
  }

  Json word(std::string_view word, Json meaning) {
    if (!std::string_view(at_, end_).starts_with(word)) throw Fault{"expected a value"};
    at_ += word.size();
    return meaning;
  }

  // Checks the spelling by hand before converting, since `from_chars` alone would also take forms
  // such as "inf" or "1." that JSON forbids.
  Json number() {
    const char* const start = at_;
    if (peek() == '-') ++at_;
    if (!isDigit(peek())) {
      // Back to the sign, so that the error names the beginning of the value.
      at_ = start;
      throw Fault{"expected a value"};
    }
    if (*at_ == '0') {
      ++at_;
      if (isDigit(peek())) throw Fault{"a number can't begin with 0"};
    }
    skipDigits();
    bool isFraction = false;
    if (peek() == '.') {
      isFraction = true;
      ++at_;
      needDigits();
    }
    if (peek() == 'e' || peek() == 'E') {
      isFraction = true;
      ++at_;
      if (peek() == '+' || peek() == '-') ++at_;
      needDigits();
    }
    // Tries signed, then unsigned, then `double`: 9223372036854775808 is kept exactly as unsigned,
    // while 18446744073709551616 fits neither and becomes a fraction.
    if (!isFraction) {
      if (std::int64_t whole; std::from_chars(start, at_, whole).ec == std::errc()) return whole;
      if (std::uint64_t whole; *start != '-' && std::from_chars(start, at_, whole).ec == std::errc())
        return whole;
    }
    double fraction;
    // 1e400 is well formed but fails here, as no `double` can hold it.
    if (std::from_chars(start, at_, fraction).ec == std::errc()) return fraction;
    at_ = start;
    throw Fault{"a number out of range"};
  }

  void needDigits() {
    if (!isDigit(peek())) throw Fault{"expected a digit"};
    skipDigits();
  }

  void skipDigits() {
    while (isDigit(peek())) ++at_;
  }

  std::string text() {
    ++at_;
    std::string text;
    while (true) {
      // Takes a whole run up to a quote, backslash or control character at once, so that it is
      // checked and appended in one piece.
      const char* const start = at_;
      while (at_ != end_ && *at_ != '"' && *at_ != '\\' && static_cast<unsigned char>(*at_) >= 0x20) ++at_;
      const std::string_view plain(start, at_);
      if (!isValidUtf8(plain)) throw Fault{"a text before this point is no valid UTF-8"};
      text += plain;
      if (at_ == end_) throw Fault{"a text without its closing quote"};
      if (*at_ == '"') {
        ++at_;
        return text;
      }
      if (*at_ != '\\') throw Fault{"a control character inside a text"};
      ++at_;
      escape(text);
    }
  }

  void escape(std::string& text) {
    // Each letter stands at the same position as its meaning, so the two must stay aligned.
    static constexpr std::string_view letters = "\"\\/bfnrt", meanings = "\"\\/\b\f\n\r\t";
    const char letter = peek();
    if (letter == 'u') return escapedUnit(text);
    const size_t index = letters.find(letter);
    if (at_ == end_ || index == letters.npos) throw Fault{"an unknown escape"};
    text += meanings[index];
    ++at_;
  }

  void escapedUnit(std::string& text) {
    const char32_t unit = hexUnit();
    if (isHighSurrogate(unit) && std::string_view(at_, end_).starts_with("\\u")) {
      const char* const second = at_++;
      if (const char32_t low = hexUnit(); isLowSurrogate(low))
        return appendUtf8(text, 0x10000 + ((unit - 0xD800) << 10) + (low - 0xDC00));
      // The second escape is no low surrogate, so it's left for `text` to read by itself, and the
      // lone first one becomes U+FFFD.
      at_ = second;
    }
    if (unit >= firstByteSurrogate && unit <= lastByteSurrogate) {
      // Appends the raw byte, so the resulting text may be no valid UTF-8.
      text += static_cast<char>(unit - byteSurrogateOffset);
    } else {
      appendUtf8(text, isHighSurrogate(unit) || isLowSurrogate(unit) ? 0xFFFD : unit);
    }
  }

  /// Reads the "u" of an escape and its four digits.
  char32_t hexUnit() {
    std::uint16_t unit = 0;
    // Five bytes are the "u" and its digits. Comparing the end pointer makes sure that all four
    // were digits, since `from_chars` stops quietly at the first that isn't.
    if (end_ - at_ < 5 || std::from_chars(at_ + 1, at_ + 5, unit, 16).ptr != at_ + 5)
      throw Fault{"expected four hexadecimal digits"};
    at_ += 5;
    return unit;
  }

  /// The next byte, or 0 at the end: no rule of JSON accepts that byte anywhere.
  char peek() const { return at_ == end_ ? '\0' : *at_; }

  void skipSpace() {
    while (at_ != end_ && (*at_ == ' ' || *at_ == '\n' || *at_ == '\r' || *at_ == '\t')) ++at_;
  }

  const char* const start_;
  const char* at_;
  const char* const end_;
  // How many more objects or arrays may be opened inside the current one.
  int depthLeft_;
};

}  // namespace

std::expected<Json, JsonError> Json::parse(std::string_view text, int depth) {
  // Stands outside the `try` because the handler still asks it for the place.
  Parser parser(text, depth);
  try {
    return parser.document();
  } catch (const Parser::Fault& fault) {
    return std::unexpected(JsonError{fault.problem, parser.place()});
  }
}
