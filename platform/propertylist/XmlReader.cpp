/*
 * Turns the text of an XML property list into a PropertyList, or into nothing as soon as one part
 * of it is malformed. The reader keeps one view of the text still to come, and each step cuts from
 * its front what it has used, so the order of calls must follow the order of the text. Containers
 * call back into the reading of values for their members; the other kinds first gather their text,
 * from which numbers, dates and bytes are then parsed.
 */
#include <algorithm>
#include <charconv>
#include <chrono>

#include "foundation/Utf8.h"
#include "propertylist/Readers.h"

namespace {

constexpr std::string_view blanks = " \t\r\n";

std::string_view withoutBlanks(std::string_view text) {
  const size_t start = text.find_first_not_of(blanks);
  if (start == std::string_view::npos) return {};
  return text.substr(start, text.find_last_not_of(blanks) + 1 - start);
}

/// The number that makes up the whole text.
template <class Number, class... Base>
std::optional<Number> number(std::string_view text, Base... base) {
  Number value;
  const char* end = text.data() + text.size();
  // from_chars takes no blanks or plus sign in front and stops quietly at the first character that
  // doesn't fit, so success alone is not enough: "12a" gives 12 but stops before the end and is
  // refused. After a failure `value` is unset and is not read.
  const auto [stop, error] = std::from_chars(text.data(), end, value, base...);
  return error == std::errc() && stop == end ? std::optional(value) : std::nullopt;
}

std::optional<PropertyList> integer(std::string_view text) {
  if (text.starts_with('+')) text.remove_prefix(1);
  // from_chars doesn't know this prefix even in base 16, so it is cut off: "0x1F" is read as "1F"
  // and gives 31.
  const bool isHexadecimal = text.starts_with("0x");
  const auto value = isHexadecimal ? number<std::int64_t>(text.substr(2), 16) : number<std::int64_t>(text);
  if (value) return PropertyList(*value);
  // A number beyond the signed range has no kind here, but is no damage either.
  return number<std::uint64_t>(text) ? std::optional(PropertyList()) : std::nullopt;
}

std::optional<PropertyList> real(std::string_view text) {
  if (text.starts_with('+')) text.remove_prefix(1);
  const auto value = number<double>(text);
  return value ? std::optional(PropertyList(*value)) : std::nullopt;
}

/// "2024-01-02T03:04:05Z".
std::optional<PropertyList> date(std::string_view text) {
  constexpr std::string_view shape = "0000-00-00T00:00:00Z";
  // Equality covers the length too, so from here on the digits stand at known places. That is why
  // `part` can cut by position and dereference its number without a test.
  const bool hasShape = std::ranges::equal(text, shape, [](char character, char expected) {
    return expected == '0' ? character >= '0' && character <= '9' : character == expected;
  });
  if (!hasShape) return std::nullopt;
  auto part = [&](size_t at, size_t length) { return *number<int>(text.substr(at, length)); };
  const std::chrono::year_month_day day{std::chrono::year(part(0, 4)),
                                        std::chrono::month(static_cast<unsigned>(part(5, 2))),
                                        std::chrono::day(static_cast<unsigned>(part(8, 2)))};
  // The shape lets through digits that name no day, such as month 13 or 30 February; ok() refuses
  // those. Second 60 is let in for leap seconds and runs on into the next minute.
  if (!day.ok() || part(11, 2) > 23 || part(14, 2) > 59 || part(17, 2) > 60) return std::nullopt;
  // Days count from 1970-01-01, so "1970-01-02T00:00:01Z" gives 1 day and 86401 seconds.
  const auto days = std::chrono::sys_days(day).time_since_epoch().count();
  return PropertyList(
      Date::fromUnixSeconds(days * 86400.0 + part(11, 2) * 3600 + part(14, 2) * 60 + part(17, 2)));
}

std::optional<PropertyList> data(std::string_view text) {
  std::string compact;
  // Base64 is commonly broken over indented lines, so blanks go from inside the text as well, not
  // just from its ends.
  std::ranges::copy_if(text, std::back_inserter(compact), [](char byte) { return !blanks.contains(byte); });
  auto bytes = Data::fromBase64(compact);
  return bytes ? std::optional(PropertyList(*std::move(bytes))) : std::nullopt;
}

struct Tag {
  std::string_view name;
  bool isClosing = false;
  bool isEmpty = false;  ///< "<true/>"

  bool closes(std::string_view other) const { return isClosing && name == other; }
};

/// Reads the part of XML that property lists use. There are no entities but the built-in ones, so
/// nothing in the file can grow.
class XmlReader {
 public:
  explicit XmlReader(std::string_view text) : rest_(text) {}

  std::optional<PropertyList> read() {
    auto tag = nextTag();
    // The plist element is optional: without it, the first tag already belongs to the value. With
    // it, its closing tag must follow that one value.
    const bool hasRoot = tag && tag->name == "plist" && !tag->isEmpty && !tag->isClosing;
    if (hasRoot) tag = nextTag();
    auto result = value(tag, 0);
    if (!result) return std::nullopt;
    if (hasRoot && !isClosing(nextTag(), "plist")) return std::nullopt;
    return skipToMarkup() && rest_.empty() ? std::move(result) : std::nullopt;
  }

 private:
  static bool isClosing(const std::optional<Tag>& tag, std::string_view name) {
    return tag && tag->closes(name);
  }

  std::optional<PropertyList> value(const std::optional<Tag>& tag, int depth) {
    // Containers read their members one level deeper, so this limit bounds the recursion that
    // nested input can cause.
    if (!tag || tag->isClosing || depth > deepestPropertyList) return std::nullopt;
    if (tag->name == "dict") return dictionary(*tag, depth);
    if (tag->name == "array") return array(*tag, depth);
    // Containers must be handled before this call, which accepts no elements inside the element
    // and consumes its closing tag.
    const auto content = contentOf(*tag);
    if (!content) return std::nullopt;
    if (tag->name == "string") return PropertyList(*content);
    const std::string_view bare = withoutBlanks(*content);
    if (tag->name == "integer") return integer(bare);
    if (tag->name == "real") return real(bare);
    if (tag->name == "date") return date(bare);
    if (tag->name == "data") return data(bare);
    if ((tag->name == "true" || tag->name == "false") && bare.empty())
      return PropertyList(tag->name == "true");
    return std::nullopt;
  }

  std::optional<PropertyList> array(const Tag& opening, int depth) {
    PropertyList::Array elements;
    if (opening.isEmpty) return PropertyList(elements);
    for (;;) {
      const auto tag = nextTag();
      // This test has to come before value(), which refuses closing tags. When the text ends early
      // there is no tag, so value() fails and the loop ends.
      if (isClosing(tag, "array")) return PropertyList(std::move(elements));
      auto element = value(tag, depth + 1);
      if (!element) return std::nullopt;
      elements.push_back(*std::move(element));
    }
  }

  std::optional<PropertyList> dictionary(const Tag& opening, int depth) {
    PropertyList::Dictionary members;
    if (opening.isEmpty) return PropertyList(members);
    for (;;) {
      const auto tag = nextTag();
      if (isClosing(tag, "dict")) return PropertyList(std::move(members));
      if (!tag || tag->name != "key" || tag->isClosing) return std::nullopt;
      auto key = contentOf(*tag);
      auto member = key ? value(nextTag(), depth + 1) : std::nullopt;
      if (!member) return std::nullopt;
      // When a key occurs twice, the later value wins.
      members.insert_or_assign(*std::move(key), *std::move(member));
    }
  }

  /// Skips blanks, comments, declarations and the document type.
  bool skipToMarkup() {
    for (;;) {
      // With only blanks left the search gives npos, and remove_prefix must not go beyond the end.
      // Reaching the end still counts as success, so callers check for it themselves.
      rest_.remove_prefix(std::min(rest_.find_first_not_of(blanks), rest_.size()));
      if (rest_.starts_with("<!--")) {
        if (!skipThrough("-->")) return false;
      } else if (rest_.starts_with("<?")) {
        if (!skipThrough("?>")) return false;
      } else if (rest_.starts_with("<!DOCTYPE")) {
        // Entities of the file's own, which would stand in brackets, are refused.
        if (rest_.find('[') < rest_.find('>') || !skipThrough(">")) return false;
      } else {
        return true;
      }
    }
  }

  /// Goes on after the next `end` and gives what stood before it.
  std::optional<std::string_view> skipThrough(std::string_view end) {
    const size_t at = rest_.find(end);
    if (at == std::string_view::npos) return std::nullopt;
    const std::string_view skipped = rest_.substr(0, at);
    rest_.remove_prefix(at + end.size());
    return skipped;
  }

  /// The next tag; only blanks and comments may stand before it.
  std::optional<Tag> nextTag() {
    if (!skipToMarkup() || !rest_.starts_with('<')) return std::nullopt;
    rest_.remove_prefix(1);
    auto inside = skipThrough(">");
    if (!inside) return std::nullopt;
    Tag tag;
    tag.isClosing = inside->starts_with('/');
    if (tag.isClosing) inside->remove_prefix(1);
    // The slash has to go before the name is cut, or "true/" would keep it. The cut at the first
    // blank then drops attributes: "plist version="1.0"" has the name "plist".
    tag.isEmpty = inside->ends_with('/');
    if (tag.isEmpty) inside->remove_suffix(1);
    tag.name = inside->substr(0, inside->find_first_of(blanks));
    return tag;
  }

  /// The text between `opening` and its end.
  std::optional<std::string> contentOf(const Tag& opening) {
    std::string content;
    if (opening.isEmpty) return content;
    for (;;) {
      // Plain text runs to the next "<" or "&", or to the end if there is neither. So "a&amp;b"
      // comes together from "a", the entity's "&" and "b".
      const size_t plain = std::min(rest_.find_first_of("<&"), rest_.size());
      content += rest_.substr(0, plain);
      rest_.remove_prefix(plain);
      if (rest_.starts_with('&')) {
        const auto character = nextEntity();
        if (!character) return std::nullopt;
        appendUtf8(content, *character);
      } else if (rest_.starts_with("<![CDATA[")) {
        rest_.remove_prefix(9);
        const auto literal = skipThrough("]]>");
        if (!literal) return std::nullopt;
        content += *literal;
      } else if (rest_.starts_with("<!--")) {
        if (!skipThrough("-->")) return std::nullopt;
      } else {
        // Here stands the element's own closing tag, or else the content is refused, as with a
        // nested element.
        return isClosing(nextTag(), opening.name) ? std::optional(std::move(content)) : std::nullopt;
      }
    }
  }

  /// "&amp;", "&#233;" or "&#xE9;".
  std::optional<char32_t> nextEntity() {
    rest_.remove_prefix(1);
    const auto name = skipThrough(";");
    if (!name) return std::nullopt;
    constexpr std::pair<std::string_view, char32_t> builtIn[] = {
        {"amp", '&'}, {"lt", '<'}, {"gt", '>'}, {"quot", '"'}, {"apos", '\''}};
    for (const auto& [known, character] : builtIn)
      if (*name == known) return character;
    if (!name->starts_with('#')) return std::nullopt;
    // "#xE9" loses two characters and is read in base 16, "#233" loses one and is read in base 10;
    // both give 233.
    const auto code = name->starts_with("#x") ? number<std::uint32_t>(name->substr(2), 16)
                                              : number<std::uint32_t>(name->substr(1));
    const bool isCharacter = code && *code > 0 && *code <= 0x10FFFF && (*code < 0xD800 || *code > 0xDFFF);
    return isCharacter ? std::optional<char32_t>(*code) : std::nullopt;
  }

  std::string_view rest_;
};

}  // namespace

std::optional<PropertyList> readXmlPropertyList(std::string_view text) {
  return XmlReader(text).read();
}
