#include "TidewellUI/Language/TidewellCopyTranslationTemplate.h"

#include <algorithm>
#include <charconv>
#include <cstdint>

namespace {

constexpr std::string_view kindNames[] = {"", "optional", "longest", "digits", "amount", "no comma"};

bool isDigit(char byte) {
  return byte >= '0' && byte <= '9';
}

/// The length of the line break that starts at `at`; 0 when there is none.
size_t lineBreakLength(std::string_view text, size_t at) {
  const std::string_view rest = text.substr(at);
  if (rest.starts_with("\r\n")) return 2;
  if (rest.starts_with('\n') || rest.starts_with('\v') || rest.starts_with('\f') || rest.starts_with('\r'))
    return 1;
  if (rest.starts_with("\u0085")) return 2;
  return rest.starts_with("\u2028") || rest.starts_with("\u2029") ? 3 : 0;
}

/// A sentence may be followed by one line break, which is no part of it.
std::string_view withoutLastLineBreak(std::string_view text) {
  for (size_t length = std::min<size_t>(3, text.size()); length > 0; --length)
    if (lineBreakLength(text, text.size() - length) == length) return text.substr(0, text.size() - length);
  return text;
}

bool startsCharacter(std::string_view text, size_t at) {
  return at == text.size() || (text[at] & 0xC0) != 0x80;
}

/// Reads the number at the start of `text` and takes it off.
std::optional<size_t> takeNumber(std::string_view& text) {
  size_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc{}) return std::nullopt;
  text.remove_prefix(end - text.data());
  return number;
}

}  // namespace

std::expected<TidewellCopyTranslationTemplate, std::string> TidewellCopyTranslationTemplate::parse(
    std::string_view pattern, std::string replacement) {
  TidewellCopyTranslationTemplate made;
  size_t numbered = 0;
  for (std::string_view rest = pattern;;) {
    const size_t open = rest.find('{');
    const std::string_view fixed = rest.substr(0, open);
    if (fixed.find('}') != fixed.npos) return std::unexpected("a } without its {");
    (made.parts_.empty() ? made.start_ : made.parts_.back().then) = fixed;
    if (open == rest.npos) break;
    const size_t close = rest.find('}', open);
    if (close == rest.npos) return std::unexpected("a { without its }");

    std::string_view hole = rest.substr(open + 1, close - open - 1);
    rest.remove_prefix(close + 1);
    const bool isLeftOut = hole.empty();
    if (!isLeftOut && takeNumber(hole) != numbered++)
      return std::unexpected("the holes of the English sentence must be numbered 0, 1, 2 …");
    if (hole.starts_with(':')) hole.remove_prefix(1);
    const auto kind = std::ranges::find(kindNames, hole);
    if (kind == std::end(kindNames)) return std::unexpected("no hole is called \"" + std::string(hole) + '"');
    made.parts_.push_back({static_cast<Kind>(kind - kindNames), isLeftOut, {}});
  }

  std::vector<int> uses(numbered);
  for (size_t at = 0; (at = replacement.find_first_of("{}", at)) != replacement.npos; ++at) {
    std::string_view hole = std::string_view(replacement).substr(at + 1);
    const auto number = replacement[at] == '{' ? takeNumber(hole) : std::nullopt;
    if (!number || !hole.starts_with('}'))
      return std::unexpected("braces in the translation that are no hole such as {0}");
    if (*number >= numbered)
      return std::unexpected("the English sentence has no hole {" + std::to_string(*number) + '}');
    ++uses[*number];
    at = hole.data() - replacement.data();
  }
  for (size_t number = 0; number < numbered; ++number)
    if (uses[number] != 1)
      return std::unexpected("the translation must have {" + std::to_string(number) + "} once");
  made.replacement_ = std::move(replacement);
  return made;
}

std::optional<std::string> TidewellCopyTranslationTemplate::translate(std::string_view english) const {
  const std::string_view text = withoutLastLineBreak(english);
  if (!mayFit(text)) return std::nullopt;
  const std::vector<std::string_view> fillings = fillingsIn(text);
  if (fillings.size() != parts_.size()) return std::nullopt;

  std::vector<std::string_view> numbered;
  for (size_t index = 0; index < parts_.size(); ++index)
    if (!parts_[index].isLeftOut) numbered.push_back(fillings[index]);
  std::string translation;
  for (std::string_view rest = replacement_;;) {
    const size_t open = rest.find('{');
    translation += rest.substr(0, open);
    if (open == rest.npos) return translation;
    rest.remove_prefix(open + 1);
    translation += numbered[*takeNumber(rest)];
    rest.remove_prefix(1);
  }
}

/// True when the fixed pieces occur in order. This turns away nearly every text that doesn't fit, at
/// little cost.
bool TidewellCopyTranslationTemplate::mayFit(std::string_view text) const {
  if (!text.starts_with(start_)) return false;
  if (parts_.empty()) return text == start_;
  if (!text.ends_with(parts_.back().then)) return false;
  size_t at = start_.size();
  for (const Part& part : parts_) {
    const size_t shortest = part.kind == Kind::optional ? 0 : 1;
    at = at + shortest > text.size() ? text.npos : text.find(part.then, at + shortest);
    if (at == text.npos) return false;
    at += part.then.size();
  }
  return true;
}

/// True when the hole may go on over the byte at `at`.
bool TidewellCopyTranslationTemplate::accepts(Kind kind, std::string_view text, size_t at) {
  switch (kind) {
    case Kind::digits:
      return isDigit(text[at]);
    case Kind::noComma:
      return text[at] != ',';
    default:
      return lineBreakLength(text, at) == 0;
  }
}

/// What stands in the holes, or nothing when the text doesn't fit.
///
/// Trying one end of a hole after the other would take forever for a dozen holes between commas. So
/// this goes from the last hole to the first and notes for each place of the text where a hole that
/// starts there has to end so that the rest of the sentence fits behind it.
std::vector<std::string_view> TidewellCopyTranslationTemplate::fillingsIn(std::string_view text) const {
  constexpr std::uint32_t none = UINT32_MAX;
  const size_t places = text.size() + 1;
  std::vector<std::uint32_t> ends(parts_.size() * places, none);

  for (size_t index = parts_.size(); index-- > 0;) {
    const auto [kind, isLeftOut, then] = parts_[index];
    const bool isLast = index + 1 == parts_.size();
    const bool isShortest = kind == Kind::shortest || kind == Kind::optional || kind == Kind::noComma;
    const auto mayEnd = [&](size_t at) {
      if (!startsCharacter(text, at) || !text.substr(at).starts_with(then)) return false;
      const size_t behind = at + then.size();
      return isLast ? behind == text.size() : ends[(index + 1) * places + behind] != none;
    };

    std::uint32_t next = none;  // The end of a hole that goes on over the place behind `at`.
    for (size_t at = places; at-- > start_.size();) {
      const std::uint32_t later = at < text.size() && accepts(kind, text, at) ? next : none;
      const std::uint32_t here = mayEnd(at) ? at : none;
      next = isShortest ? std::min(here, later) : later != none ? later : here;
      const bool mayStart = kind != Kind::amount || (at < text.size() && isDigit(text[at]));
      ends[index * places + at] = kind == Kind::optional ? next : mayStart ? later : none;
    }
  }

  std::vector<std::string_view> fillings;
  size_t at = start_.size();
  for (size_t index = 0; index < parts_.size(); ++index) {
    const std::uint32_t end = ends[index * places + at];
    if (end == none) return {};
    fillings.push_back(text.substr(at, end - at));
    at = end + parts_[index].then.size();
  }
  return fillings;
}
