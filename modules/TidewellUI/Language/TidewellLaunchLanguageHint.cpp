/*
 * Turns language codes that others wrote into an `AppLanguage` and stores a first choice.
 * `seedIfNeeded` asks the links, then the bundle's info, and both answers go through
 * `normalizedLanguage`. What it stores is a raw value that the same function can read back, so a
 * second call with those settings changes nothing.
 */
#include "TidewellUI/Language/TidewellLaunchLanguageHint.h"

#include <algorithm>

#include "foundation/Settings.h"
#include "foundation/WebAddress.h"
#include "propertylist/PropertyList.h"
#include "text/Texts.h"

namespace TidewellLaunchLanguageHint {

namespace {

/// The names, in lower case, under which a link can ask for a language.
constexpr std::string_view queryItemNames[] = {"tidewelllanguage", "lang", "language"};
constexpr std::string_view infoPlistKey = "TidewellDefaultLanguage";

std::optional<AppLanguage> languageOf(const PropertyList* value) {
  return value && value->text() ? normalizedLanguage(*value->text()) : std::nullopt;
}

}  // namespace

std::optional<AppLanguage> normalizedLanguage(std::string_view givenCode) {
  std::string code = lowercased(trimmed(givenCode));
  std::ranges::replace(code, '_', '-');
  for (const AppLanguage language : allCases<AppLanguage>())
    if (code == lowercased(rawValue(language))) return language;
  // The hyphen keeps longer words out: "en-gb" fits "en", but "eng" doesn't.
  for (const AppLanguage language : allCases<AppLanguage>())
    if (code.starts_with(std::string(rawValue(language)) + '-')) return language;
  // This has to come before the test for "zh", which takes all the Chinese codes that are left:
  // "zh-tw" ends here, "zh-sg" goes on.
  if (isTraditionalChineseCode(code)) return AppLanguage::traditionalChinese;
  if (code == "zh" || code.starts_with("zh-")) return AppLanguage::simplifiedChinese;
  return std::nullopt;
}

bool isTraditionalChineseCode(std::string_view code) {
  bool isFirst = true, isTraditional = false;
  for (size_t start = 0; start < code.size();) {
    const size_t end = std::min(code.find('-', start), code.size());
    const std::string_view part = code.substr(start, end - start);
    start = end + 1;
    if (part.empty()) continue;
    // The region counts only behind "zh", so "en-hk" is refused. Empty parts are skipped before
    // this, as in "zh--tw".
    if (isFirst && part != "zh") return false;
    isFirst = false;
    isTraditional |= part == "hant" || part == "tw" || part == "hk" || part == "mo";
  }
  return isTraditional;
}

std::optional<AppLanguage> languageFromDownloadURLs(const std::vector<std::string>& urls) {
  for (const std::string& url : urls) {
    const auto address = WebAddress::parse(url);
    if (!address) continue;
    for (const auto& [name, value] : address->query) {
      if (!value || std::ranges::find(queryItemNames, lowercased(name)) == std::end(queryItemNames)) continue;
      // A value that names no known language doesn't end the search; the next item or link has its
      // turn.
      if (const auto language = normalizedLanguage(*value)) return language;
    }
  }
  return std::nullopt;
}

std::optional<AppLanguage> seedIfNeeded(Settings& settings, const PropertyList& info,
                                        const std::vector<std::string>& downloadURLs) {
  const auto stored = settings.text(appLanguageStorageKey);
  // A stored text that can't be read as a language counts as none and may be replaced below.
  if (stored && normalizedLanguage(*stored)) return std::nullopt;

  auto language = languageFromDownloadURLs(downloadURLs);
  if (!language) language = languageOf(info.member(infoPlistKey));
  if (language) settings.set(appLanguageStorageKey, rawValue(*language));
  return language;
}

}  // namespace TidewellLaunchLanguageHint
