#pragma once

#include <optional>
#include <string_view>

#include "TidewellUI/Language/AppLanguage.h"

/// Finds the language to start with in codes that others wrote: download links and settings.
namespace TidewellLaunchLanguageHint {

/// The language of a code however it is written: " ZH_tw" is Traditional Chinese, "en-GB" English.
/// Unlike in a locale, a region decides before the script here: "zh-Hans-HK" is Traditional.
std::optional<AppLanguage> normalizedLanguage(std::string_view code);

/// Whether the lower-case code names Traditional Chinese or a region that writes it.
bool isTraditionalChineseCode(std::string_view lowercasedCode);

}  // namespace TidewellLaunchLanguageHint
