/*
 * Turns a value into JSON text in two passes. The first looks for a number that JSON can't express
 * and reports its place; only when there is none does `Writer` append everything to `out`,
 * recursing through arrays and objects. So `Writer` needs no way to fail.
 */
#include <charconv>
#include <cmath>

#include "foundation/Json.h"
#include "foundation/Numbers.h"
#include "foundation/Utf8.h"

namespace {

class Writer {
 public:
  explicit Writer(JsonStyle style) : style_(style), depth_(style.depth) {}

  std::string out;

  // The unchecked dereferences below rest on `kind`, which has just told which read will succeed.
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
    // Items stand one level deeper than their brackets; the level is taken back before the closing
    // bracket gets its line.
    ++depth_;
    bool isFirst = true;
    for (const auto& item : items) {
      if (!std::exchange(isFirst, false)) out += ',';
      startLine();
      writeItem(item);
    }
    --depth_;
    // An empty list stays "[]" or "{}" even in pretty text.
    if (!isFirst) startLine();
    out += close;
  }

  void startLine() {
    if (!style_.pretty) return;
    out += '\n';
    // With a starting depth of 2, members are indented by six spaces and the closing bracket by
    // four. The opening bracket gets no indent, as it continues a line of the surrounding text.
    out.append(2 * depth_, ' ');
  }

  void writeInteger(const Json& json) {
    // The longest numbers, such as -9223372036854775808, take 20 characters, and `to_chars` adds
    // no terminator.
    char buffer[24];
    auto append = [&](auto number) {
      out.append(buffer, std::to_chars(buffer, std::end(buffer), number).ptr);
    };
    if (auto number = json.integer<std::int64_t>()) return append(*number);
    // What doesn't fit a signed integer is stored as unsigned, so this read has a value.
    append(*json.integer<std::uint64_t>());
  }

  void writeText(std::string_view text) {
    out += '"';
    // Start of the bytes not yet copied. They go out in one piece when an escape interrupts them
    // or the text ends.
    size_t plainStart = 0;
    for (size_t at = 0; at < text.size();) {
      const auto byte = static_cast<unsigned char>(text[at]);
      const bool isPlain = byte >= 0x20 && byte < 0x80 && byte != '"' && byte != '\\';
      if (isPlain && !(byte == '/' && style_.escapesSlash)) {
        ++at;
        continue;
      }
      const Utf8Step step = nextUtf8(text, at);
      // An ASCII byte that gets this far needs an escape, and so does one that is no UTF-8. Valid
      // longer characters stay in the plain run.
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
    // Each level adds its own step on the way out: a NaN in {"a":[1,NaN]} is reported at "[1]",
    // then at "a[1]".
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

std::expected<std::string, JsonError> Json::write(JsonStyle style) const {
  if (auto error = nonFiniteNumber(*this)) return std::unexpected(std::move(*error));
  Writer writer(style);
  writer.write(*this);
  // A member isn't moved implicitly on return, so without `move` the whole text would be copied.
  return std::move(writer.out);
}
