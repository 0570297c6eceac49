#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "foundation/Enumeration.h"

/// A language that Pebblo speaks. The raw value is its code in settings and files, and also the name
/// of the locale for its dates and sizes.
enum class AppLanguage {
  korean,
  english,
  japanese,
  simplifiedChinese,
  traditionalChinese,
  spanish,
  french,
  german
};
constexpr auto enumNames(AppLanguage) {
  return caseNames("ko", "en", "ja", "zh-Hans", "zh-Hant", "es", "fr", "de");
}

/// The setting that holds the code of the language that the user chose.
constexpr std::string_view appLanguageStorageKey = "tidewell.language";

/// What the language calls itself, as people choose it: "Deutsch".
std::string_view nativeName(AppLanguage language);

/// The language of a locale such as "zh_TW" or "de-AT"; nothing for one that Pebblo doesn't speak.
std::optional<AppLanguage> appLanguage(std::string_view localeIdentifier);

/// The first of the languages that Pebblo speaks, else English. Pass `preferredLanguages()` of the session.
AppLanguage systemDefaultLanguage(std::span<const std::string> preferred);

/// The language to use now: what `stored` (the value of the setting) names, else the system's.
AppLanguage resolvedLanguage(const std::optional<std::string>& stored,
                             std::span<const std::string> preferred);
