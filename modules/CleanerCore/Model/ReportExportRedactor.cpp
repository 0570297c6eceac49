#include "CleanerCore/Model/ReportExportRedactor.h"

#include <algorithm>
#include <fmt/format.h>

#include "foundation/Utf8.h"
#include "text/Characters.h"

namespace {

bool isLetterMarkOrNumber(char32_t codePoint) {
  return isLetter(codePoint) || isMark(codePoint) || isNumber(codePoint);
}

/// What a name in a path begins with.
bool isPathCharacter(char32_t codePoint) {
  // A name that is no valid text shows with U+FFFD, or comes with bytes that read as it.
  return isLetterMarkOrNumber(codePoint) || std::u32string_view(U"._-\uFFFD").contains(codePoint);
}

/// What can stand before a path.
bool isWordBoundary(char32_t codePoint) {
  return isWhiteSpace(codePoint) || std::u32string_view(U"\"'`“”‘’([{<,:;=").contains(codePoint);
}

std::u32string codePointsOf(std::string_view text) {
  std::u32string codePoints;
  for (size_t at = 0; at < text.size();) {
    const Utf8Step step = nextUtf8(text, at);
    codePoints += step.codePoint;
    at += step.length;
  }
  return codePoints;
}

/// Whether `isPath` holds for what follows some `sign` that stands where a path can begin.
template <class Predicate>
bool containsPath(std::string_view text, char32_t sign, Predicate isPath) {
  const std::u32string codePoints = codePointsOf(text);
  const std::u32string_view all = codePoints;
  for (size_t at = all.find(sign); at != all.npos; at = all.find(sign, at + 1))
    if ((at == 0 || isWordBoundary(all[at - 1])) && isPath(all.substr(at + 1))) return true;
  return false;
}

std::string redact(std::unordered_map<std::string, std::string>& tokens, std::string_view kind,
                   std::string_view value, std::string_view label) {
  if (value.empty()) return {};
  const auto [entry, isNew] = tokens.try_emplace(std::string(value));
  if (isNew) entry->second = fmt::format("<{}:{}-{}>", kind, redactionLabelSlug(label), tokens.size());
  return entry->second;
}

}  // namespace

std::string ReportExportRedactor::redactPath(std::string_view path, std::string_view label) {
  return redact(pathTokens_, "path", path, label);
}

std::string ReportExportRedactor::redactName(std::string_view name, std::string_view label) {
  return redact(nameTokens_, "name", name, label);
}

std::string ReportExportRedactor::redactID(std::string_view id, std::string_view label) {
  return redact(idTokens_, "id", id, label);
}

std::string ReportExportRedactor::redactText(std::string_view text, std::string_view label) {
  return redact(textTokens_, "text", text, label);
}

std::string redactionLabelSlug(std::string_view label) {
  std::string slug;
  bool isApart = false;
  for (const char32_t codePoint : codePointsOf(label)) {
    if (isLetterMarkOrNumber(codePoint)) {
      if (isApart && !slug.empty()) slug += '-';
      slug += lowercased(codePoint);
      isApart = false;
    } else {
      isApart = true;
    }
  }
  return slug.empty() ? "item" : slug;
}

bool containsHomeRelativePath(std::string_view text) {
  return containsPath(text, U'~', [](std::u32string_view rest) {
    if (rest.starts_with(U'/')) return rest.size() > 1 && isPathCharacter(rest[1]);
    const auto end = std::ranges::find_if_not(rest, isPathCharacter);
    return end != rest.begin() && end != rest.end() && *end == U'/';
  });
}

bool containsAbsolutePath(std::string_view text) {
  return containsPath(text, U'/',
                      [](std::u32string_view rest) { return !rest.empty() && isPathCharacter(rest[0]); });
}
