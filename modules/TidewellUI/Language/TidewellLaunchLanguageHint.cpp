#include "TidewellUI/Language/TidewellLaunchLanguageHint.h"

#include <algorithm>
#include <string>

#include "text/Texts.h"

namespace TidewellLaunchLanguageHint {

std::optional<AppLanguage> normalizedLanguage(std::string_view givenCode) {
  std::string code = lowercased(trimmed(givenCode));
  std::ranges::replace(code, '_', '-');
  for (const AppLanguage language : allCases<AppLanguage>())
    if (code == lowercased(rawValue(language))) return language;
  for (const AppLanguage language : allCases<AppLanguage>())
    if (code.starts_with(std::string(rawValue(language)) + '-')) return language;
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
    if (isFirst && part != "zh") return false;
    isFirst = false;
    isTraditional |= part == "hant" || part == "tw" || part == "hk" || part == "mo";
  }
  return isTraditional;
}

}  // namespace TidewellLaunchLanguageHint
