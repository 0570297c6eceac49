#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "TidewellUI/Language/AppLanguage.h"
#include "propertylist/Bundle.h"

/// The bundle that holds the files of the interface, in the program's bundle or beside it.
std::optional<Bundle> interfaceResources(const Bundle& program);

/// The texts that stand in strings files beside the program instead of in its code.
enum class TidewellI18nKey { languageTitle, settingsLanguageBody };
constexpr auto enumNames(TidewellI18nKey) {
  return caseNames("language.title", "settings.language.body");
}

class TidewellStringsTables;

/// Reads those texts from the files "Localizable.strings", one for each language.
class TidewellLocalizer {
 public:
  explicit TidewellLocalizer(AppLanguage language) : language_(language) {}

  /// The text with `arguments` in the places of its "%@".
  std::string string(TidewellI18nKey key, const std::vector<std::string>& arguments = {}) const;

  /// The text of the language, else the English one. Without either it is the key between two marks, so
  /// that the gap is seen.
  static std::string lookup(std::string_view key, AppLanguage language);

  /// Reads the files unless that is done. Later, somebody may have removed the program while it runs.
  static void readFiles() { tables(); }

 private:
  static const TidewellStringsTables& tables();

  AppLanguage language_;
};

/// What the strings files of a program hold. They are read once.
class TidewellStringsTables {
 public:
  /// Looks for them in the bundle of resources that lies in the program's bundle or beside it.
  explicit TidewellStringsTables(const Bundle& program);

  std::string lookup(std::string_view key, AppLanguage language) const;

 private:
  std::array<std::map<std::string, std::string, std::less<>>, allCases<AppLanguage>().size()> tables_;
};
