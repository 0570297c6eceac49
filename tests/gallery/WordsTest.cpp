#include <gtest/gtest.h>
#include <regex>
#include <set>

#include "Pages.h"
#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Language/TranslationCatalog.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

// What people read and hear on every page, in every language.

namespace {

void collect(const std::vector<views::Semantics>& elements, std::set<std::string>& texts) {
  const auto add = [&](const std::string& text) {
    // Korean alone writes "2GB" and "2byte".
    static const std::regex unit("(\\d) (?=[KMGTP]?B)|(\\d) ?bytes?");
    texts.insert(std::regex_replace(text, unit, "$1$2"));
  };
  for (const views::Semantics& element : elements) {
    for (const std::string& text : {element.label, element.value, element.hint}) add(text);
    for (const Accessibility::Action& action : element.actions) add(action.name);
    collect(element.children, texts);
  }
}

std::set<std::string> textsOf(const Sample& page, AppLanguage language) {
  ViewDriver driver(page.content(language) | tidewellLook({}), page.size.value_or(Size{900, 600}));
  driver.fitHeight();
  std::set<std::string> texts;
  collect(driver.elements(), texts);
  return texts;
}

/// Numbers, sizes and paths are the same for everyone.
bool hasWords(const std::string& text) {
  static const std::regex word("[A-Za-z]{3,}");
  return !text.starts_with('~') && !text.starts_with('/') && std::regex_search(text, word);
}

/// Some words are the same in both languages, and their file says so. A size may follow them.
bool isTranslatedAsItself(std::string_view text, AppLanguage language) {
  text = text.substr(0, text.find(", "));
  return textTables[language].find(text) == text;
}

}  // namespace

TEST(Words, NameTheThingsOfThisDesktopAndNothingStaysEnglish) {
  const std::regex otherDesktop("Finder|macOS|\\bMacs?\\b|iCloud|APFS|Apple|맥|시스템 설정|메뉴 막대");
  for (const Sample& page : pages()) {
    // For developers; and for a system that asks for access, which this one doesn't.
    if (page.name == "Colours" || page.name == "Access introduction") continue;
    const std::set<std::string> english = textsOf(page, AppLanguage::english);
    const std::set<std::string> korean = textsOf(page, AppLanguage::korean);
    for (const AppLanguage language : allCases<AppLanguage>()) {
      for (const std::string& text : textsOf(page, language)) {
        EXPECT_FALSE(std::regex_search(text, otherDesktop))
            << page.name << " in " << rawValue(language) << ": " << text;
        // What Korean leaves as it is, too, is a name.
        if (language == AppLanguage::english || !english.contains(text) || korean.contains(text)) continue;
        EXPECT_TRUE(!hasWords(text) || isTranslatedAsItself(text, language))
            << page.name << " stayed English in " << rawValue(language) << ": " << text;
      }
    }
  }
}
