/*
 * Finds the language to speak from a stored setting or the system's list of locales.
 * `resolvedLanguage` tries the setting first and falls back to `systemDefaultLanguage`, which
 * takes the first locale that `appLanguage` understands. That one compares the whole identifier,
 * then goes by its first component, with rules of its own for Chinese.
 */
#include "TidewellUI/Language/AppLanguage.h"

#include <algorithm>
#include <vector>

#include "TidewellUI/Language/TidewellLaunchLanguageHint.h"
#include "foundation/Utf8.h"
#include "text/Characters.h"
#include "text/Texts.h"

namespace {

std::vector<std::string> lowercasedComponents(std::string_view identifier) {
  std::vector<std::string> components;
  for (size_t start = 0; start < identifier.size();) {
    const size_t end = std::min(identifier.find('-', start), identifier.size());
    // Empty components are skipped, so "zh--TW" gives "zh" and "tw".
    if (end > start) components.push_back(lowercased(identifier.substr(start, end - start)));
    start = end + 1;
  }
  return components;
}

/// A region is two letters ("tw") or three digits ("419").
bool isRegion(std::string_view component) {
  // Counts code points instead of bytes, so a single letter of two bytes doesn't pass for a
  // region.
  std::vector<char32_t> characters;
  for (size_t at = 0; at < component.size();) {
    const Utf8Step step = nextUtf8(component, at);
    characters.push_back(step.codePoint);
    at += step.length;
  }
  return (characters.size() == 2 && std::ranges::all_of(characters, isLetter))
         || (characters.size() == 3 && std::ranges::all_of(characters, isNumber));
}

/// The script decides before any region, and the first region before any other.
AppLanguage chinese(const std::vector<std::string>& components) {
  if (std::ranges::count(components, "hant")) return AppLanguage::traditionalChinese;
  if (std::ranges::count(components, "hans")) return AppLanguage::simplifiedChinese;
  // Skips the language itself, so `components` must not be empty. "zh-TW" is traditional by its
  // region, "zh-Hans-TW" simplified by its script, and "zh" alone simplified.
  const auto region = std::find_if(components.begin() + 1, components.end(), isRegion);
  const bool isTraditional =
      region != components.end() && (*region == "tw" || *region == "hk" || *region == "mo");
  return isTraditional ? AppLanguage::traditionalChinese : AppLanguage::simplifiedChinese;
}

}  // namespace

std::string_view nativeName(AppLanguage language) {
  constexpr std::string_view names[] = {"한국어",   "English", "日本語",   "简体中文",
                                        "繁體中文", "Español", "Français", "Deutsch"};
  // The names must stand in the order of the enumeration, whose value is the index.
  return names[static_cast<size_t>(language)];
}

std::optional<AppLanguage> appLanguage(std::string_view localeIdentifier) {
  std::string identifier(localeIdentifier);
  std::ranges::replace(identifier, '_', '-');
  for (const AppLanguage language : allCases<AppLanguage>())
    if (lowercased(identifier) == lowercased(rawValue(language))) return language;

  const std::vector<std::string> components = lowercasedComponents(identifier);
  // An identifier such as "_" has no components, and `front()` needs one.
  if (components.empty()) return std::nullopt;
  // "de-AT" comes down to "de". Plain "zh" is no raw value, so Chinese needs its own way.
  return components.front() == "zh" ? chinese(components) : fromRawValue<AppLanguage>(components.front());
}

AppLanguage systemDefaultLanguage(std::span<const std::string> preferred) {
  // Languages that aren't spoken are passed over: "pt-BR", then "de-AT" gives German.
  for (const std::string& identifier : preferred)
    if (const auto language = appLanguage(identifier)) return *language;
  return AppLanguage::english;
}

AppLanguage resolvedLanguage(const std::optional<std::string>& stored,
                             std::span<const std::string> preferred) {
  if (stored) {
    if (const auto language = fromRawValue<AppLanguage>(*stored)) return *language;
    if (const auto language = TidewellLaunchLanguageHint::normalizedLanguage(*stored)) return *language;
  }
  return systemDefaultLanguage(preferred);
}
