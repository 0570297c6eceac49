#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "TidewellUI/Language/AppLanguage.h"

class PropertyList;
class Settings;

/// Finds the language to start with in codes that others wrote: download links and settings.
namespace TidewellLaunchLanguageHint {

/// The language of a code however it is written: " ZH_tw" is Traditional Chinese, "en-GB" English.
/// Unlike in a locale, a region decides before the script here: "zh-Hans-HK" is Traditional.
std::optional<AppLanguage> normalizedLanguage(std::string_view code);

/// Whether the lower-case code names Traditional Chinese or a region that writes it.
bool isTraditionalChineseCode(std::string_view lowercasedCode);

/// The first language that one of the links asks for, as in "https://…/Pebblo.dmg?lang=ja".
std::optional<AppLanguage> languageFromDownloadURLs(const std::vector<std::string>& urls);

/// Before any window reads the language: keeps the one that the download links ask for, else the one that
/// the bundle names in its `info`. A usable language that the settings hold stays. Returns what it has kept.
std::optional<AppLanguage> seedIfNeeded(Settings& settings, const PropertyList& info,
                                        const std::vector<std::string>& downloadURLs);

}  // namespace TidewellLaunchLanguageHint
