#include <algorithm>
#include <charconv>

#include "foundation/Utf8.h"
#include "propertylist/Readers.h"

namespace {

/// Reads lines such as
///
///     /* The title of the first page */
///     "welcome.title" = "Hello \"Ann\"";
class StringsReader {
 public:
  explicit StringsReader(std::string_view text) : rest_(text) {}

  std::optional<PropertyList> read() {
    PropertyList::Dictionary texts;
    while (skipToText() && !rest_.empty()) {
      auto key = text();
      auto value = key && skip('=') ? text() : std::nullopt;
      if (!value || !skip(';')) return std::nullopt;
      texts.insert_or_assign(*std::move(key), PropertyList(*std::move(value)));
    }
    return rest_.empty() ? std::optional(PropertyList(std::move(texts))) : std::nullopt;
  }

 private:
  /// Skips blanks and comments; false when a comment has no end.
  bool skipToText() {
    for (;;) {
      rest_.remove_prefix(std::min(rest_.find_first_not_of(" \t\r\n"), rest_.size()));
      const std::string_view end = rest_.starts_with("//") ? "\n" : "*/";
      if (!rest_.starts_with("//") && !rest_.starts_with("/*")) return true;
      const size_t at = rest_.find(end, 2);
      if (at == std::string_view::npos && end != "\n") return false;
      rest_.remove_prefix(at == std::string_view::npos ? rest_.size() : at + end.size());
    }
  }

  bool skip(char mark) {
    if (!skipToText() || !rest_.starts_with(mark)) return false;
    rest_.remove_prefix(1);
    return true;
  }

  /// A text in quotes, or a bare word.
  std::optional<std::string> text() {
    if (!skipToText()) return std::nullopt;
    if (rest_.starts_with('"')) return quoted();
    constexpr std::string_view wordCharacters =
        "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_$/:.-";
    const size_t length = std::min(rest_.find_first_not_of(wordCharacters), rest_.size());
    if (length == 0) return std::nullopt;
    std::string word(rest_.substr(0, length));
    rest_.remove_prefix(length);
    return word;
  }

  std::optional<std::string> quoted() {
    std::string content;
    for (size_t at = 1; at < rest_.size(); ++at) {
      if (rest_[at] == '"') {
        rest_.remove_prefix(at + 1);
        return content;
      }
      if (rest_[at] != '\\') {
        content += rest_[at];
        continue;
      }
      if (++at == rest_.size()) break;
      if (rest_[at] == 'U') {
        const auto character = codeUnit(rest_.substr(at + 1, 4));
        if (!character) return std::nullopt;
        appendUtf8(content, *character);
        at += 4;
      } else {
        content += escaped(rest_[at]);
      }
    }
    return std::nullopt;
  }

  static char escaped(char letter) {
    switch (letter) {
      case 'n':
        return '\n';
      case 'r':
        return '\r';
      case 't':
        return '\t';
      default:
        return letter;
    }
  }

  static std::optional<char32_t> codeUnit(std::string_view digits) {
    std::uint32_t unit = 0;
    const auto [stop, error] = std::from_chars(digits.data(), digits.data() + digits.size(), unit, 16);
    const bool isWhole = error == std::errc() && digits.size() == 4 && stop == digits.data() + 4;
    const bool isSurrogate = unit >= 0xD800 && unit < 0xE000;
    return isWhole && !isSurrogate ? std::optional<char32_t>(unit) : std::nullopt;
  }

  std::string_view rest_;
};

}  // namespace

std::optional<PropertyList> readStringsFile(std::string_view text) {
  return StringsReader(text).read();
}
