#include "CleanerCore/Insights/SecuritySignal.h"

#include <algorithm>

#include "foundation/Path.h"
#include "foundation/Utf8.h"
#include "text/Characters.h"
#include "text/Texts.h"

namespace {

struct KnownExtension {
  std::string_view extension;
  SecuritySignal signal;
};
constexpr KnownExtension knownExtensions[] = {
    {"mobileconfig", {"Configuration profile", 5}},
    {"pkg", {"Installer package", 4}},
    {"app", {"Application bundle", 4}},
    {"command", {"Executable command script", 3}},
    {"sh", {"Shell script", 3}},
    {"workflow", {"Automation workflow", 3}},
    {"dmg", {"Disk image", 2}},
    {"webloc", {"Web shortcut", 1}},
};

constexpr std::string_view suspiciousWords[] = {"crack", "keygen", "patcher"};

/// Texts and sources often have such words in their names, and run nothing by themselves.
constexpr std::string_view harmlessExtensions[] = {"txt",   "md", "markdown", "json", "yaml", "yml", "plist",
                                                   "swift", "js", "ts",       "py",   "rb",   "go",  "rs"};

bool belongsToWord(char32_t codePoint) {
  return isLetter(codePoint) || isNumber(codePoint) || isMark(codePoint);
}

/// Whether one of the words in the name is suspicious; "crackers" is another word than "crack".
bool hasSuspiciousWord(std::string_view name) {
  const auto isInName = [name](std::string_view word) { return name.find(word) != name.npos; };
  if (std::ranges::none_of(suspiciousWords, isInName)) return false;
  size_t start = 0;
  const auto isSuspicious = [&](size_t end) {
    return std::ranges::find(suspiciousWords, name.substr(start, end - start)) != std::end(suspiciousWords);
  };
  for (size_t at = 0; at < name.size();) {
    const Utf8Step step = nextUtf8(name, at);
    if (!belongsToWord(step.codePoint)) {
      if (isSuspicious(at)) return true;
      start = at + step.length;
    }
    at += step.length;
  }
  return isSuspicious(name.size());
}

}  // namespace

std::optional<SecuritySignal> SecuritySignal::of(std::string_view name) {
  const Path lowercase(lowercased(name));
  const std::string_view extension = lowercase.extension();
  const auto known = std::ranges::find(knownExtensions, extension, &KnownExtension::extension);
  if (known != std::end(knownExtensions)) return known->signal;
  if (std::ranges::find(harmlessExtensions, extension) != std::end(harmlessExtensions)
      || !hasSuspiciousWord(lowercase.bytes()))
    return std::nullopt;
  return SecuritySignal{"Suspicious filename pattern"};
}
