#include "foundation/Json.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "foundation/Numbers.h"
#include "foundation/Utf8.h"

namespace {

/// Bytes that are no UTF-8 travel as these lone surrogates.
constexpr char32_t firstByteSurrogate = 0xDC80, lastByteSurrogate = 0xDCFF;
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

auto keyBefore = [](const JsonMember& member, std::string_view key) { return member.key < key; };

// Reading

/// Reads one document. The functions throw at the first fault, which `parse` turns into an error.
class Parser {
 public:
  struct Fault {
    const char* problem;
  };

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
    for (size_t at = lineStart; at < before.size(); at += nextUtf8(before, at).length) ++column;
    return "line " + std::to_string(std::ranges::count(before, '\n') + 1) + ", column " +
           std::to_string(column);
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
      default:
        return number();
    }
  }

  Json object() {
    enter();
    std::vector<JsonMember> members;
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
    if (depthLeft_-- == 0) throw Fault{"nested too deeply"};
    ++at_;
  }

  bool closes(char bracket) {
    skipSpace();
    if (peek() != bracket) return false;
    ++at_;
    return true;
  }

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

  Json number() {
    const char* const start = at_;
    if (peek() == '-') ++at_;
    if (!isDigit(peek())) {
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
    if (!isFraction) {
      if (std::int64_t whole; std::from_chars(start, at_, whole).ec == std::errc()) return whole;
      if (std::uint64_t whole; *start != '-' && std::from_chars(start, at_, whole).ec == std::errc())
        return whole;
    }
    double fraction;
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
      at_ = second;
    }
    if (unit >= firstByteSurrogate && unit <= lastByteSurrogate) {
      text += static_cast<char>(unit - byteSurrogateOffset);
    } else {
      appendUtf8(text, isHighSurrogate(unit) || isLowSurrogate(unit) ? 0xFFFD : unit);
    }
  }

  /// Reads the "u" of an escape and its four digits.
  char32_t hexUnit() {
    std::uint16_t unit = 0;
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
  int depthLeft_;
};

// Writing

class Writer {
 public:
  explicit Writer(JsonStyle style) : style_(style), depth_(style.depth) {}

  std::string out;

  void write(const Json& json) {
    switch (json.kind()) {
      case Json::Kind::null:
        out += "null";
        break;
      case Json::Kind::boolean:
        out += *json.boolean() ? "true" : "false";
        break;
      case Json::Kind::integer:
        writeInteger(json);
        break;
      case Json::Kind::fraction:
        out += decimalText(*json.number());
        break;
      case Json::Kind::text:
        writeText(*json.text());
        break;
      case Json::Kind::array:
        writeList('[', ']', *json.array(), [this](const Json& element) { write(element); });
        break;
      case Json::Kind::object:
        writeList('{', '}', *json.object(), [this](const JsonMember& member) {
          writeText(member.key);
          out += style_.pretty ? ": " : ":";
          write(member.value);
        });
        break;
    }
  }

 private:
  void writeList(char open, char close, const auto& items, auto writeItem) {
    out += open;
    ++depth_;
    bool isFirst = true;
    for (const auto& item : items) {
      if (!std::exchange(isFirst, false)) out += ',';
      startLine();
      writeItem(item);
    }
    --depth_;
    if (!isFirst) startLine();
    out += close;
  }

  void startLine() {
    if (!style_.pretty) return;
    out += '\n';
    out.append(2 * depth_, ' ');
  }

  void writeInteger(const Json& json) {
    char buffer[24];
    auto append = [&](auto number) {
      out.append(buffer, std::to_chars(buffer, std::end(buffer), number).ptr);
    };
    if (auto number = json.integer<std::int64_t>()) return append(*number);
    append(*json.integer<std::uint64_t>());
  }

  void writeText(std::string_view text) {
    out += '"';
    size_t plainStart = 0;
    for (size_t at = 0; at < text.size();) {
      const auto byte = static_cast<unsigned char>(text[at]);
      const bool isPlain = byte >= 0x20 && byte < 0x80 && byte != '"' && byte != '\\';
      if (isPlain && !(byte == '/' && style_.escapesSlash)) {
        ++at;
        continue;
      }
      const Utf8Step step = nextUtf8(text, at);
      if (byte < 0x80 || !step.isValid) {
        out += text.substr(plainStart, at - plainStart);
        writeEscape(byte);
        plainStart = at + 1;
      }
      at += step.length;
    }
    out += text.substr(plainStart);
    out += '"';
  }

  void writeEscape(unsigned char byte) {
    out += '\\';
    switch (byte) {
      case '\b':
        out += 'b';
        return;
      case '\f':
        out += 'f';
        return;
      case '\n':
        out += 'n';
        return;
      case '\r':
        out += 'r';
        return;
      case '\t':
        out += 't';
        return;
      case '"':
      case '\\':
      case '/':
        out += static_cast<char>(byte);
        return;
    }
    static constexpr char digits[] = "0123456789abcdef";
    out += byte < 0x80 ? "u00" : "udc";
    out += {digits[byte >> 4], digits[byte & 15]};
  }

  const JsonStyle style_;
  size_t depth_;
};

/// Where the first number stands that JSON cannot say.
std::optional<JsonError> nonFiniteNumber(const Json& json) {
  if (json.kind() == Json::Kind::fraction && !std::isfinite(*json.number()))
    return JsonError{"JSON has no infinite or undefined numbers"};
  if (const Json::Array* array = json.array()) {
    for (size_t index = 0; index < array->size(); ++index)
      if (auto error = nonFiniteNumber((*array)[index]))
        return std::move(*error).in("[" + std::to_string(index) + "]");
  }
  if (const JsonObject* object = json.object()) {
    for (const JsonMember& member : *object)
      if (auto error = nonFiniteNumber(member.value)) return std::move(*error).in(member.key);
  }
  return std::nullopt;
}

}  // namespace

JsonError JsonError::in(std::string_view member) && {
  const bool needsDot = !place.empty() && !place.starts_with('[');
  return {std::move(problem), std::string(member) + (needsDot ? "." : "") + place};
}

JsonObject::JsonObject() = default;
JsonObject::JsonObject(const JsonObject&) = default;
JsonObject::JsonObject(JsonObject&&) noexcept = default;
JsonObject& JsonObject::operator=(const JsonObject&) = default;
JsonObject& JsonObject::operator=(JsonObject&&) noexcept = default;
JsonObject::~JsonObject() = default;

JsonObject::JsonObject(std::initializer_list<JsonMember> members) : JsonObject(std::vector(members)) {}

JsonObject::JsonObject(std::vector<JsonMember> members) : members_(std::move(members)) {
  auto isNotBefore = [](const JsonMember& left, const JsonMember& right) { return left.key >= right.key; };
  if (std::ranges::adjacent_find(members_, isNotBefore) == members_.end()) return;
  std::ranges::stable_sort(members_, {}, &JsonMember::key);
  // Seen from the end, the last of several equal keys is the first, which `unique` keeps.
  const auto kept = std::unique(members_.rbegin(), members_.rend(),
                                [](const JsonMember& a, const JsonMember& b) { return a.key == b.key; });
  members_.erase(members_.begin(), kept.base());
}

size_t JsonObject::size() const {
  return members_.size();
}
const JsonMember* JsonObject::begin() const {
  return members_.data();
}
const JsonMember* JsonObject::end() const {
  return members_.data() + members_.size();
}

const Json* JsonObject::find(std::string_view key) const {
  const auto place = std::lower_bound(members_.begin(), members_.end(), key, keyBefore);
  return place != members_.end() && place->key == key ? &place->value : nullptr;
}

Json* JsonObject::find(std::string_view key) {
  return const_cast<Json*>(std::as_const(*this).find(key));
}

Json& JsonObject::operator[](std::string_view key) {
  auto place = std::lower_bound(members_.begin(), members_.end(), key, keyBefore);
  if (place == members_.end() || place->key != key) place = members_.insert(place, {std::string(key), {}});
  return place->value;
}

void JsonObject::erase(std::string_view key) {
  std::erase_if(members_, [&](const JsonMember& member) { return member.key == key; });
}

Json::Kind Json::kind() const {
  static constexpr Kind kinds[] = {Kind::null,     Kind::boolean, Kind::integer, Kind::integer,
                                   Kind::fraction, Kind::text,    Kind::array,   Kind::object};
  return kinds[value_.index()];
}

std::optional<bool> Json::boolean() const {
  if (const bool* value = std::get_if<bool>(&value_)) return *value;
  return std::nullopt;
}

std::optional<double> Json::number() const {
  if (const double* value = std::get_if<double>(&value_)) return *value;
  if (const auto* value = std::get_if<std::int64_t>(&value_)) return static_cast<double>(*value);
  if (const auto* value = std::get_if<std::uint64_t>(&value_)) return static_cast<double>(*value);
  return std::nullopt;
}

std::optional<std::int64_t> Json::signedInteger() const {
  if (const auto* value = std::get_if<std::int64_t>(&value_)) return *value;
  // The lowest integer is left out as a fraction: it may be the rounded form of a lower one.
  const double* value = std::get_if<double>(&value_);
  if (value && *value > -0x1p63 && *value < 0x1p63 && *value == std::trunc(*value))
    return static_cast<std::int64_t>(*value);
  return std::nullopt;
}

std::optional<std::uint64_t> Json::unsignedInteger() const {
  if (const auto* value = std::get_if<std::uint64_t>(&value_)) return *value;
  const double* value = std::get_if<double>(&value_);
  if (value && *value >= 0x1p63 && *value < 0x1p64) return static_cast<std::uint64_t>(*value);
  return std::nullopt;
}

const Json* Json::member(std::string_view key) const {
  const JsonObject* members = object();
  const Json* value = members ? members->find(key) : nullptr;
  return value && !value->isNull() ? value : nullptr;
}

std::expected<Json, JsonError> Json::parse(std::string_view text, int depth) {
  Parser parser(text, depth);
  try {
    return parser.document();
  } catch (const Parser::Fault& fault) {
    return std::unexpected(JsonError{fault.problem, parser.place()});
  }
}

std::expected<std::string, JsonError> Json::write(JsonStyle style) const {
  if (auto error = nonFiniteNumber(*this)) return std::unexpected(std::move(*error));
  Writer writer(style);
  writer.write(*this);
  return std::move(writer.out);
}

bool operator==(const Json& left, const Json& right) {
  using Kind = Json::Kind;
  if (left.number() && right.number()) {
    // Whole numbers first, since two different ones can be the same `double`.
    return left.signedInteger() == right.signedInteger() &&
           left.unsignedInteger() == right.unsignedInteger() && left.number() == right.number();
  }
  if (left.kind() != right.kind()) return false;
  switch (left.kind()) {
    case Kind::boolean:
      return left.boolean() == right.boolean();
    case Kind::text:
      return *left.text() == *right.text();
    case Kind::array:
      return *left.array() == *right.array();
    case Kind::object:
      return std::ranges::equal(
          *left.object(), *right.object(),
          [](const JsonMember& a, const JsonMember& b) { return a.key == b.key && a.value == b.value; });
    default:
      return true;
  }
}
