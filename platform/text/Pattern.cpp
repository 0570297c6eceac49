/*
 * Compiles expressions with RE2 after rewriting the parts that RE2 reads more narrowly, and
 * returns matches as views into the searched text.
 */
#include "text/Pattern.h"

#include <re2/re2.h>

namespace {

#define LINE_BREAKS R"(\n\v\f\r\x{85}\x{2028}\x{2029})"

/// RE2 knows only "\n" as a line break and only ASCII digits, so those parts are spelled out for it.
std::string spelledOut(std::string_view expression) {
  std::string result;
  bool isInBrackets = false;
  for (size_t at = 0; at < expression.size(); ++at) {
    const char character = expression[at];
    if (character == '\\' && at + 1 < expression.size()) {
      // The escaped character is consumed together with its backslash, so "\." stays a literal dot
      // and "\[" opens no brackets. Because this comes before the test for brackets, "\d" is also
      // replaced inside them.
      const char escaped = expression[++at];
      if (escaped == 'd') {
        result += R"(\p{Nd})";
      } else {
        result += {'\\', escaped};
      }
    } else if (isInBrackets || character == '[') {
      // Inside brackets "." and "$" are plain characters and must stay as they are.
      isInBrackets = character != ']';
      result += character;
    } else if (character == '.') {
      result += "[^" LINE_BREAKS "]";
    } else if (character == '$') {
      result += R"((?:\r\n|[)" LINE_BREAKS R"(])?\z)";
    } else {
      result += character;
    }
  }
  return result;
}

}  // namespace

std::optional<Pattern> Pattern::compile(std::string_view expression) {
  auto compiled = std::make_shared<const re2::RE2>(spelledOut(expression), re2::RE2::Quiet);
  if (!compiled->ok()) return std::nullopt;
  return Pattern(std::move(compiled));
}

std::optional<Pattern::Match> Pattern::firstMatch(std::string_view text) const {
  // One more than the groups, as the whole match comes first.
  std::vector<re2::StringPiece> parts(expression_->NumberOfCapturingGroups() + 1);
  if (!expression_->Match({text.data(), text.size()}, 0, text.size(), re2::RE2::UNANCHORED, parts.data(),
                          static_cast<int>(parts.size())))
    return std::nullopt;
  Match match;
  match.reserve(parts.size());
  // RE2 gives a group that took no part a null pointer, and an empty match a pointer into the
  // text.
  for (const re2::StringPiece& part : parts)
    match.push_back(part.data() ? std::optional(std::string_view(part.data(), part.size())) : std::nullopt);
  return match;
}
