#include "TidewellUI/Language/Translation.h"

#include <array>
#include <functional>
#include <mutex>
#include <optional>
#include <span>
#include <vector>

#include "TidewellUI/Language/TidewellCopyTranslationTemplate.h"
#include "TidewellUI/Language/TranslationCatalog.h"

namespace {

struct TermFix {
  std::string_view term, better;
};

std::span<const TermFix> termFixes(AppLanguage language) {
  static constexpr TermFix japanese[] = {{"候補項目はいません", "候補項目はありません"},
                                         {"管理者", "保持するファイル"}};
  static constexpr TermFix simplifiedChinese[] = {{"重复的候选项", "重复候选项"}};
  static constexpr TermFix traditionalChinese[] = {{"重複的候選項", "重複候選項"}, {"保留文件", "保留檔案"}};
  static constexpr TermFix french[] = {
      {"Review ", "Examiner "},
      {" Télécharge les éléments par taille", " éléments du dossier Téléchargements par taille"}};
  static constexpr TermFix german[] = {{"Licht", "Hell"}};
  switch (language) {
    case AppLanguage::japanese:
      return japanese;
    case AppLanguage::simplifiedChinese:
      return simplifiedChinese;
    case AppLanguage::traditionalChinese:
      return traditionalChinese;
    case AppLanguage::french:
      return french;
    case AppLanguage::german:
      return german;
    default:
      return {};
  }
}

using Templates = std::vector<TidewellCopyTranslationTemplate>;

/// Both lists of a language, made at the first need. The terms are fixed here, before any name is put
/// in: a photo called "Lichtbild" keeps its name.
const Templates& templates(AppLanguage language) {
  struct Made {
    std::once_flag once;
    Templates templates;
  };
  static std::array<Made, allCases<AppLanguage>().size()> made;

  auto& [once, result] = made[static_cast<size_t>(language)];
  std::call_once(once, [&] {
    for (const LanguageTables* lists : {&templateListsA, &templateListsB}) {
      const TranslationTable& list = (*lists)[language];
      for (size_t index = 0; index < list.size(); ++index) {
        const auto [pattern, replacement] = list[index];
        result.push_back(
            TidewellCopyTranslationTemplate::parse(pattern, applyTermFixes(replacement, language)).value());
      }
    }
  });
  return result;
}

std::optional<std::string> translateSentence(std::string_view english, AppLanguage language) {
  for (const TidewellCopyTranslationTemplate& sentence : templates(language))
    if (auto translation = sentence.translate(english)) return translation;
  return std::nullopt;
}

/// As `translateSentence`, but remembers the latest sentences, since a screen asks for the same ones
/// each time it is drawn.
std::optional<std::string> translateRecentSentence(std::string_view english, AppLanguage language) {
  struct Sentence {
    AppLanguage language = {};
    std::string english = {};
    std::optional<std::string> translation = {};
  };
  thread_local std::vector<Sentence> recent(512);

  Sentence& known = recent[std::hash<std::string_view>{}(english) % recent.size()];
  if (known.language != language || known.english != english)
    known = {language, std::string(english), translateSentence(english, language)};
  return known.translation;
}

std::optional<std::string> findTranslation(std::string_view english, AppLanguage language) {
  if (const auto translation = exactTextTables[language].find(english)) return std::string(*translation);
  if (const auto translation = phraseTables[language].find(english))
    return applyTermFixes(*translation, language);
  return translateRecentSentence(english, language);
}

}  // namespace

std::string copyText(std::string_view korean, std::string_view english, AppLanguage language) {
  return findTranslation(english, language)
      .value_or(std::string(language == AppLanguage::korean ? korean : english));
}

std::string translateCopy(std::string_view english, AppLanguage language) {
  return findTranslation(english, language).value_or(std::string(english));
}

std::string applyTermFixes(std::string_view text, AppLanguage language) {
  std::string fixed(text);
  for (const auto& [term, better] : termFixes(language))
    for (size_t at = 0; (at = fixed.find(term, at)) != fixed.npos; at += better.size())
      fixed.replace(at, term.size(), better);
  return fixed;
}
