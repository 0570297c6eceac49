#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <set>

#include "TidewellUI/Language/TidewellCopyTranslationTemplate.h"
#include "TidewellUI/Language/Translation.h"
#include "TidewellUI/Language/TranslationCatalog.h"

// Every text in the sources of the screens, held against the language files. One changed letter in an English
// text, and six languages would fall back to it.

namespace {

/// Reads the string literals of `text("한국어", "English", …)` and `text("한국어", {"One", "Other"}, …)`.
class SourceReader {
 public:
  explicit SourceReader(const std::filesystem::path& file) : name_(file.filename()) {
    std::ifstream input(file);
    for (std::string line; std::getline(input, line);)
      if (!line.substr(std::min(line.size(), line.find_first_not_of(' '))).starts_with("//"))
        source_ += line + '\n';
  }

  std::vector<std::string> englishTexts() {
    std::vector<std::string> texts;
    for (at_ = 0; (at_ = source_.find("text(", at_)) != source_.npos;) {
      const char before = at_ > 0 ? source_[at_ - 1] : ' ';
      at_ += 5;
      if (std::isalnum(before) || before == '_' || before == ':') continue;
      const std::string korean = literal();
      if (korean.empty() || !skip(',')) continue;
      const bool isCounted = skip('{');
      texts.push_back(literal());
      if (isCounted && skip(',')) texts.push_back(literal());
      EXPECT_NE(texts.back(), "") << name_ << ": write the English text beside \"" << korean << '"';
    }
    return texts;
  }

 private:
  bool skip(char expected) {
    while (at_ < source_.size() && std::isspace(source_[at_])) ++at_;
    if (at_ == source_.size() || source_[at_] != expected) return false;
    ++at_;
    return true;
  }

  /// The literals that stand here side by side, as one text.
  std::string literal() {
    std::string text;
    while (skip('"'))
      for (; source_[at_++] != '"';) {
        char character = source_[at_ - 1];
        if (character == '\\') {
          character = source_[at_++];
          if (character == 'n') character = '\n';
        }
        text += character;
      }
    return text;
  }

  std::string name_, source_;
  size_t at_ = 0;
};

/// A sentence with "{}" for each of its holes.
std::string pattern(std::string_view sentence) {
  std::string plain;
  bool isInHole = false;
  for (const char character : sentence) {
    if (character == '{') isInHole = true;
    if (!isInHole || character == '{' || character == '}') plain += character;
    if (character == '}') isInHole = false;
  }
  return plain;
}

std::map<std::string, TranslationTable::Pair> sentences(AppLanguage language) {
  std::map<std::string, TranslationTable::Pair> found;
  for (const LanguageTables* lists : {&templateListsA, &templateListsB})
    for (size_t index = 0; index < (*lists)[language].size(); ++index) {
      const TranslationTable::Pair sentence = (*lists)[language][index];
      found.emplace(pattern(sentence.english), sentence);
    }
  return found;
}

/// The text with a number for each value.
std::string filled(std::string text) {
  int value = 70'001;
  for (size_t at = 0; (at = text.find('{', at)) != text.npos;)
    text.replace(at, text.find('}', at) + 1 - at, std::to_string(value++));
  return text;
}

}  // namespace

TEST(TextsInSources, AreTranslatedIntoEveryLanguage) {
  std::set<std::string> texts;
  for (const auto& file : std::filesystem::recursive_directory_iterator(TIDEWELL_UI_SOURCES))
    if (file.is_regular_file())
      for (const std::string& text : SourceReader(file.path()).englishTexts()) texts.insert(text);
  ASSERT_GT(texts.size(), 300u);  // Else the sources were read wrongly.

  for (const AppLanguage language : allCases<AppLanguage>()) {
    if (language == AppLanguage::korean || language == AppLanguage::english) continue;
    const auto known = sentences(language);
    for (const std::string& text : texts) {
      if (textTables[language].find(text)) continue;
      const auto sentence = known.find(pattern(text));
      if (sentence == known.end()) {
        ADD_FAILURE() << rawValue(language) << ".po has no translation of: " << text;
        continue;
      }
      // Another sentence of the list may take it first.
      const auto& [english, translation] = sentence->second;
      const auto made = TidewellCopyTranslationTemplate::parse(english, std::string(translation));
      EXPECT_EQ(translateCopy(filled(text), language), made->translate(filled(text))) << text;
    }
  }
}
