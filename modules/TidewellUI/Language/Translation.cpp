/*
 * Finds interface texts by their English wording. Texts that are written in the code go through
 * `copyText`, which knows Korean itself and asks only the table of whole texts. `translateCopy`
 * takes finished sentences and tries that table first, then the templates, since one lookup costs
 * less than trying each pattern. The parsed templates are shared by all threads, while each thread
 * remembers recent sentences for itself.
 */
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

using Templates = std::vector<TidewellCopyTranslationTemplate>;

/// Both lists of a language, made at the first need.
const Templates& templates(AppLanguage language) {
  struct Made {
    std::once_flag once;
    Templates templates;
  };
  // Made with `new` and never freed, so that a thread that still translates while the program ends
  // finds it intact.
  static auto& made = *new std::array<Made, allCases<AppLanguage>().size()>;

  auto& [once, result] = made[static_cast<size_t>(language)];
  // Each language has its own flag. Threads that come meanwhile wait until the list is full, and
  // later ones only read it, so reading needs no lock.
  std::call_once(once, [&] {
    for (const LanguageTables* lists : {&templateListsA, &templateListsB}) {
      const TranslationTable& list = (*lists)[language];
      for (size_t index = 0; index < list.size(); ++index) {
        const auto [pattern, replacement] = list[index];
        result.push_back(TidewellCopyTranslationTemplate::parse(pattern, std::string(replacement)).value());
      }
    }
  });
  return result;
}

std::optional<std::string> translateSentence(std::string_view english, AppLanguage language) {
  // The first sentence that fits wins, so the order of the lists matters.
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

  // The hash picks one of 512 places, and a newcomer there replaces the older sentence. Others can
  // share the place, as can the same text in another language, so both are compared below. A text
  // without a translation is remembered too.
  Sentence& known = recent[std::hash<std::string_view>{}(english) % recent.size()];
  if (known.language != language || known.english != english)
    known = {language, std::string(english), translateSentence(english, language)};
  return known.translation;
}

std::string_view plain(fmt::string_view text) {
  return {text.data(), text.size()};
}

}  // namespace

std::string copyText(std::string_view korean, std::string_view english, AppLanguage language) {
  if (language == AppLanguage::korean) return std::string(korean);
  return std::string(textTables[language].find(english).value_or(english));
}

std::string copySentence(fmt::string_view korean, fmt::string_view english, fmt::format_args values,
                         AppLanguage language) {
  return fmt::vformat(copyText(plain(korean), plain(english), language), values);
}

fmt::string_view formForCount(std::int64_t count, fmt::string_view one, fmt::string_view other,
                              AppLanguage language) {
  // Zero things take the singular in French: 0 gives `one` there and `other` in English.
  const bool isSingular = count == 1 || (count == 0 && language == AppLanguage::french);
  if (!isSingular) return other;
  // Where one form serves every number, the tables hold the other one alone.
  return language == AppLanguage::english || textTables[language].find(plain(one)) ? one : other;
}

std::string translateCopy(std::string_view english, AppLanguage language) {
  if (const auto translation = textTables[language].find(english)) return std::string(*translation);
  return translateRecentSentence(english, language).value_or(std::string(english));
}
