/*
 * Checks how English sentences with values in them are turned into other languages. The helpers
 * build a second translator from ICU regular expressions, and the first test compares
 * translateCopy with it over both template lists. Further tests settle which sentence wins, how
 * values are carried over, plurals and use from several threads; the last three go through the
 * catalog's tables. Templates have holes such as {0}, {0:digits} or {}, which the helpers cut out
 * and fill.
 */
#include <fmt/format.h>
#include <functional>
#include <gtest/gtest.h>
#include <map>
#include <memory>
#include <set>
#include <thread>
#include <unicode/regex.h>
#include <vector>

#include "TidewellUI/Language/TidewellCopyTranslationTemplate.h"
#include "TidewellUI/Language/Translation.h"
#include "TidewellUI/Language/TranslationCatalog.h"

namespace {

// Korean and English are left out because the caller supplies them. The order matters: the sizes
// in HasLostNoEntry are listed in the same one.
constexpr AppLanguage translatedLanguages[] = {AppLanguage::japanese,
                                               AppLanguage::simplifiedChinese,
                                               AppLanguage::traditionalChinese,
                                               AppLanguage::spanish,
                                               AppLanguage::french,
                                               AppLanguage::german};

/// Calls `visit(english, translation)` for the sentences of both lists, in order.
void forEachSentence(AppLanguage language, const auto& visit) {
  // List A goes before list B. The rules are built in this order, and the first that fits wins.
  for (const LanguageTables* lists : {&templateListsA, &templateListsB}) {
    const TranslationTable& list = (*lists)[language];
    for (size_t index = 0; index < list.size(); ++index) visit(list[index].english, list[index].translation);
  }
}

/// A sentence cut at its holes: fixed texts at even places, what stands between the braces at odd ones.
std::vector<std::string> cut(std::string_view sentence) {
  // Starts with one piece, so even a sentence that opens with a hole has a fixed text, then empty,
  // at place 0. "Told {0}." becomes "Told ", "0" and ".". Braces must come in pairs.
  std::vector<std::string> pieces(1);
  for (const char character : sentence) {
    if (character == '{' || character == '}')
      pieces.emplace_back();
    else
      pieces.back() += character;
  }
  return pieces;
}

/// Gives the value for a hole of a kind such as "digits".
using Sample = std::function<std::string(const std::string& kind)>;

std::string filled(std::string_view sentence, const Sample& sample) {
  const std::vector<std::string> pieces = cut(sentence);
  std::string text = pieces.front();
  // Paired braces give an odd number of pieces, so a fixed text follows each hole. For
  // "{0:digits}" the sample is asked for "digits", for "{0}" for an empty kind.
  for (size_t hole = 1; hole < pieces.size(); hole += 2) {
    const size_t colon = pieces[hole].find(':');
    text += sample(colon == std::string::npos ? "" : pieces[hole].substr(colon + 1)) + pieces[hole + 1];
  }
  return text;
}

using Expression = std::unique_ptr<icu::RegexPattern>;

/// The regular expression that a sentence stands for.
Expression expressionFor(std::string_view sentence) {
  // Lazy groups end as early as the rest allows: "{0}, {1}" splits "A, B, C" into "A" and "B, C".
  // With "longest" for the first hole it would be "A, B" and "C".
  static const std::map<std::string, std::string> groups = {
      {"", "(.+?)"},          {"optional", "(.*?)"},   {"longest", "(.+)"},
      {"digits", "([0-9]+)"}, {"amount", "([0-9].*)"}, {"no comma", "([^,]+?)"}};
  std::string escaped;
  for (const char character : sentence) {
    // Braces are not escaped here, because the holes are still to be replaced by groups.
    if (std::string_view("^$.?*+()[]|\\").find(character) != std::string_view::npos) escaped += '\\';
    escaped += character;
  }
  // A hole without a number takes a value that is dropped. It must be replaced before filled()
  // runs, which would make it a counted group and shift the numbers of those behind it.
  for (size_t at = 0; (at = escaped.find("{}", at)) != escaped.npos;) escaped.replace(at, 2, "(?:.+?)");
  // A kind that isn't in the map makes at() throw, so a new kind has to be added there first.
  const auto group = [](const std::string& kind) { return groups.at(kind); };
  UErrorCode status = U_ZERO_ERROR;
  // The whole text must fit. Without flags the dot stops at line breaks, while $ also fits before
  // a last one; translateCopy does the same when it turns "12 items\n" into "12 éléments".
  const std::string whole = '^' + filled(escaped, group) + '$';
  return Expression(icu::RegexPattern::compile(icu::UnicodeString::fromUTF8(whole), 0, status));
}

// One sentence of the lists: the expression comes from the English side, the replacement is the
// translation with its numbered holes.
struct Rule {
  Expression expression;
  std::string replacement;
};

/// What the first expression that fits makes of the text.
std::string translationBy(const std::vector<Rule>& rules, const std::string& text) {
  // The matcher refers to its input and doesn't copy it, so this must stay alive throughout the
  // loop.
  const icu::UnicodeString input = icu::UnicodeString::fromUTF8(text);
  for (const auto& [expression, replacement] : rules) {
    UErrorCode status = U_ZERO_ERROR;
    const std::unique_ptr<icu::RegexMatcher> match(expression->matcher(input, status));
    if (!match->find()) continue;
    const std::vector<std::string> pieces = cut(replacement);
    std::string translation = pieces.front();
    for (size_t hole = 1; hole < pieces.size(); hole += 2) {
      // Group 0 is the whole match, so {0} takes group 1. Groups are counted by their place, so
      // the English holes must be numbered from left to right. toUTF8String appends to the
      // translation.
      match->group(std::stoi(pieces[hole]) + 1, status).toUTF8String(translation);
      translation += pieces[hole + 1];
    }
    return translation;
  }
  // Where no rule fits, the text stays as it is.
  return text;
}

}  // namespace

TEST(Translation, ReadsEverySentenceAsItsRegularExpressionWould) {
  // The third sample puts commas and words of other sentences into the values, and a line break
  // where "no comma" permits one. The fourth gives values that the digits and the dot refuse, so
  // both translators must also agree where a sentence doesn't fit its own text.
  const Sample samples[] = {
      [](auto& kind) { return kind == "digits"     ? "12"
                              : kind == "optional" ? ""
                                                   : "3 GB"; },
      [](auto& kind) { return kind == "digits" ? "7" : "5 mars (2025) · 15:05"; },
      [](auto& kind) { return kind == "digits"     ? "0"
                              : kind == "no comma" ? "a\nb"
                                                   : "1, é of 2 items, "; },
      [](auto& kind) { return kind == "digits" ? "x" : "two\nlines"; },
  };
  for (const AppLanguage language : translatedLanguages) {
    std::vector<Rule> rules;
    forEachSentence(language, [&](std::string_view english, std::string_view translation) {
      rules.push_back({expressionFor(english), std::string(translation)});
    });
    forEachSentence(language, [&](std::string_view english, std::string_view) {
      for (const Sample& sample : samples) {
        const std::string text = filled(english, sample);
        // The rules know only the template lists, so a filled sentence that is also a fixed text
        // can't be compared.
        if (textTables[language].find(text)) continue;
        EXPECT_EQ(translateCopy(text, language), translationBy(rules, text)) << text;
      }
    });
  }
}

TEST(Translation, PutsEachValueInOnceAndLeavesNoHole) {
  for (const AppLanguage language : translatedLanguages)
    forEachSentence(language, [&](std::string_view english, std::string_view translation) {
      if (english.find("{}") != english.npos) return;  // Leaves a value out on purpose.
      std::vector<std::string> values;
      // The values are 70001, 70002 and so on. Digits fit each kind of hole, and since no value is
      // part of another, it can be counted in the result.
      const std::string text =
          filled(english, [&](auto&) { return values.emplace_back(std::to_string(70001 + values.size())); });
      // Parsed on its own, so that no other sentence of the lists can take the text first.
      const auto sentence = TidewellCopyTranslationTemplate::parse(english, std::string(translation)).value();
      // The braces in the substitute make the next check fail when a sentence doesn't fit its own
      // text.
      const std::string result = sentence.translate(text).value_or("{no match}");
      EXPECT_EQ(result.find_first_of("{}"), result.npos) << text << "\n" << result;
      for (const std::string& value : values) {
        EXPECT_NE(result.find(value), result.npos) << text << "\n" << result;
        // The first and the last place are the same only if the value stands there once.
        EXPECT_EQ(result.find(value), result.rfind(value)) << text << "\n" << result;
      }
    });
}

TEST(Translation, AnswersWithTheFirstSentenceThatFits) {
  // Values are carried over untranslated: "Safety: Safe." keeps its "Safe" in French. "A, B, C" is
  // cut once, at the first comma, and becomes "A、B, C" in Japanese.
  const struct {
    AppLanguage language;
    const char *english, *translation;
  } cases[] = {
      {AppLanguage::french, "Told Alpha on 9:41. At the next check, total free space was 2 GB higher.",
       "9:41 : Alpha a été prévenu. Au contrôle suivant, l’espace libre total était supérieur de 2 GB."},
      {AppLanguage::german, "Told Alpha on 9:41.", "9:41: Alpha informiert."},
      {AppLanguage::french, "Deleted 1 of 5 items, 2 GB", "Éléments supprimés\u00a0: 1 sur 5, 2 GB"},
      {AppLanguage::french, "Deleted 3 of 5 items, 2 GB", "Éléments supprimés\u00a0: 3 sur 5, 2 GB"},
      {AppLanguage::japanese, "Deleted 3 of 5 items, 2 GB", "5 件のうち 3 件、2 GB を削除しました"},
      {AppLanguage::french, "Left by agents: at least 4 GB", "Laissé par les agents : au moins 4 GB"},
      {AppLanguage::french, "3 of 5 requested items recovered, 2 failed · 1 GB.",
       "Espace libéré pour 3 sur 5 éléments demandés, 2 en échec · 1 GB."},
      {AppLanguage::french, "12 GB (5%) left", "Il reste 12 GB (5%)"},
      {AppLanguage::german, "12 GB (5%) left", "Noch 12 GB (5%) frei"},
      {AppLanguage::french, "3 items, Trash, today, 2 succeeded, 1 failed, done",
       "3 éléments, Trash, today, 2 succeeded, 1 failed, done"},
      {AppLanguage::french, "3 more skipped items", "Autres éléments ignorés : 3"},
      {AppLanguage::german, "60 GB of 100 GB used (was 70 GB)", "60 GB von 100 GB belegt (vorher 70 GB)"},
      {AppLanguage::german, "Confidence summary: 2 safe items, 1 review item, 0 manual items",
       "Sicherheitsstufen: 2 × Sicher, 1 × Vorsicht, 0 × Prüfung erforderlich"},
      {AppLanguage::french, "12 items", "12 éléments"},
      {AppLanguage::french, "12 items\n", "12 éléments"},
      {AppLanguage::simplifiedChinese, "Step 2 of 5", "第 2 步，共 5 步"},
      {AppLanguage::japanese, "A, B, C", "A、B, C"},
      {AppLanguage::japanese, "Downloads · 3 GB (old)", "Downloads・3 GB (old)"},
      {AppLanguage::french, "Safety: Safe.", "Sécurité\u00a0: Safe."},
      {AppLanguage::french, "Downloads · 12 items · 3 GB", "Downloads · 12 items · 3 GB"},
      {AppLanguage::japanese, " ", ""},
      {AppLanguage::french, "OK", "OK"},
      {AppLanguage::german, "Light", "Hell"},
      {AppLanguage::french, "", ""},
  };
  for (const auto& [language, english, translation] : cases)
    EXPECT_EQ(translateCopy(english, language), translation) << rawValue(language) << ' ' << english;
}

// "{0}, {1}" would leave both halves of a message in English as soon as a file's name holds a comma.
TEST(Translation, LetsNoGeneralSentenceTakeTheTextsOfASpecialOne) {
  // Holes that take free text get a value with a comma, the hardest for general sentences. It
  // starts with a digit because "amount" demands one. The other kinds get a plain number, which
  // fits them all.
  const Sample sample = [](auto& kind) {
    return kind == "" || kind == "longest" || kind == "amount" ? "12 photos, old ones" : "12";
  };
  for (const AppLanguage language : translatedLanguages)
    forEachSentence(language, [&](std::string_view english, std::string_view translation) {
      // The program makes no texts of these two kinds.
      if (english.find("})") != english.npos || english == "{0}, {1} to {2}") return;
      const std::string text = filled(english, sample);
      const auto sentence = TidewellCopyTranslationTemplate::parse(english, std::string(translation)).value();
      // The left side chooses among all sentences, the right side knows only this one. They differ
      // as soon as another sentence takes the text and words it differently.
      EXPECT_EQ(translateCopy(text, language), sentence.translate(text)) << text;
    });
}

TEST(Translation, LeavesKoreanAndEnglishToTheCaller) {
  // The first text is the Korean one and the second the English one; either is returned as given.
  EXPECT_EQ(copyText("휴지통", "Trash", AppLanguage::korean), "휴지통");
  EXPECT_EQ(copyText("휴지통", "Trash", AppLanguage::english), "Trash");
}

TEST(Translation, FindsASentenceAsItIsWrittenWhateverItsValuesAre) {
  const auto sentence = [](AppLanguage language, const std::string& name) {
    // make_format_args refers to its arguments, so the count needs a variable that lives through
    // the call.
    const int count = 3;
    // The sentence is looked up with its holes still empty, so a name such as "{0}, 5 of 7 items"
    // can't lead to another one. The Korean form numbers its holes because it names the second
    // value first.
    return copySentence("{1}: {0}", "{} of {} used", fmt::make_format_args(count, name), language);
  };
  EXPECT_EQ(sentence(AppLanguage::german, "{0}, 5 of 7 items"), "3 von {0}, 5 of 7 items belegt");
  EXPECT_EQ(sentence(AppLanguage::english, "2 GB"), "3 of 2 GB used");
  EXPECT_EQ(sentence(AppLanguage::korean, "2GB"), "2GB: 3");
}

TEST(Translation, CountsAsEachLanguageDoes) {
  const auto items = [](AppLanguage language, std::int64_t count) {
    // The language's own rule picks the English form, which then leads to the translation. French
    // counts 0 as singular, so 0 goes with "{} item" and gives "0 élément", where English has "0
    // items".
    const fmt::string_view form = formForCount(count, "{} item", "{} items", language);
    return copySentence("{}개", form, fmt::make_format_args(count), language);
  };
  const struct {
    AppLanguage language;
    const char *none, *one, *two;
  } cases[] = {{AppLanguage::english, "0 items", "1 item", "2 items"},
               {AppLanguage::french, "0 élément", "1 élément", "2 éléments"},
               {AppLanguage::german, "0 Elemente", "1 Element", "2 Elemente"},
               {AppLanguage::japanese, "0 件", "1 件", "2 件"},
               {AppLanguage::korean, "0개", "1개", "2개"}};
  for (const auto& [language, none, one, two] : cases) {
    EXPECT_EQ(items(language, 0), none);
    EXPECT_EQ(items(language, 1), one);
    EXPECT_EQ(items(language, 2), two);
  }
}

TEST(Translation, NeverChangesANameThatWasPutIn) {
  // The values themselves look like holes. They must go in together in one pass: replacing {0}
  // first and {1} after it would also change the {1} inside the name.
  EXPECT_EQ(translateCopy("Told Lichtbild {1} on {0}.", AppLanguage::german),
            "{0}: Lichtbild {1} informiert.");
}

// A search that tried every way to cut these texts would not end.
TEST(Translation, IsNotHeldUpByTextsFullOfCommas) {
  // Grows by seven characters a round to 4004, with 1144 commas at which a sentence could be cut.
  std::string name;
  while (name.size() < 4000) name += "1, 2 , ";
  for (const std::string& text : {"Location: /home/user/" + name + "3.txt.", name + "\n succeeded, 3 failed",
                                  name + " succeeded, " + name})
    for (const AppLanguage language : translatedLanguages) EXPECT_NE(translateCopy(text, language), "");
}

TEST(Translation, AnswersSeveralThreadsFromTheFirstQuestionOn) {
  // Has its full size before the threads start. Each thread writes to its own element, so the
  // answers need no lock and the references stay valid.
  std::vector<std::string> answers(8);
  {
    // The threads are joined at the end of this block, before the answers are compared.
    std::vector<std::jthread> threads;
    for (std::string& answer : answers)
      threads.emplace_back([&answer] { answer = translateCopy("Step 2 of 5", AppLanguage::spanish); });
  }
  EXPECT_EQ(answers, std::vector<std::string>(8, "Paso 2 de 5"));
}

TEST(TranslationCatalog, HasLostNoEntry) {
  // These are lower limits, so new entries need no change here. The columns follow
  // translatedLanguages: the first number of a row is for Japanese, the last for German.
  const struct {
    const LanguageTables& tables;
    size_t sizes[std::size(translatedLanguages)];
  } cases[] = {
      {textTables, {1015, 1020, 1025, 1010, 1020, 1018}},
      {templateListsA, {177, 177, 178, 171, 173, 173}},
      {templateListsB, {105, 104, 105, 105, 105, 104}},
  };
  for (const auto& [tables, sizes] : cases)
    for (size_t index = 0; index < std::size(translatedLanguages); ++index)
      EXPECT_GE(tables[translatedLanguages[index]].size(), sizes[index])
          << rawValue(translatedLanguages[index]);
}

TEST(TranslationCatalog, LeavesNothingInEnglish) {
  const std::set<std::string_view> englishWords = {
      "the",  "and",   "with",   "from", "that",  "this",  "your",  "you",      "are",    "have",
      "when", "after", "before", "only", "items", "files", "moved", "selected", "review", "space"};
  // Texts that may equal the English in some language. They are compared whole, so a longer text
  // with one of these words in it isn't excused.
  const std::set<std::string_view> sameInSome = {
      " ",          "OK",           "CPU",         "Agents", "Caches",
      "Direct",     "Downloads",    "LIVE",        "Normal", "System",
      "Standard",   "Macintosh HD", "~/Downloads", "TREND",  "SHA-256 · ≥ 20 MB",
      "Navigation", "Notifications"};
  // Bytes from 0x80 on belong to letters outside ASCII, so "é" doesn't cut a word in two. Testing
  // them first also keeps negative values from isalpha, which isn't defined for them.
  const auto isLetter = [](char byte) { return (byte & 0x80) || std::isalpha(byte); };

  for (const LanguageTables* tables : {&textTables, &templateListsA, &templateListsB})
    for (const AppLanguage language : translatedLanguages)
      for (size_t index = 0; index < (*tables)[language].size(); ++index) {
        const auto [english, translation] = (*tables)[language][index];
        if (tables == &textTables) {
          EXPECT_TRUE(english != translation || sameInSome.contains(english)) << english;
        }
        // Goes from word to word. Two separators in a row give an empty word, which is in no list,
        // and after the last word the start lies past the end, which stops the loop.
        for (size_t start = 0, end; start < translation.size(); start = end + 1) {
          end = std::find_if_not(translation.begin() + start, translation.end(), isLetter)
                - translation.begin();
          // A word right after a slash belongs to a path, such as "files" in "~/files", and may
          // stay English.
          const bool isInPath = start > 0 && translation[start - 1] == '/';
          EXPECT_TRUE(isInPath || !englishWords.contains(translation.substr(start, end - start)))
              << translation;
        }
      }
}

TEST(TranslationCatalog, PutsABlankBetweenLatinAndJapaneseOrChineseLetters) {
  UErrorCode status = U_ZERO_ERROR;
  const icu::UnicodeString wide = uR"([\p{Han}\p{Hiragana}\p{Katakana}])", latin = u"[A-Za-z0-9]";
  // Looks for the two kinds of letters side by side in either order: "GB空" is found, "GB 空" is
  // not. Braces are in neither set, so "{0}件" passes.
  const Expression touching(icu::RegexPattern::compile(wide + latin + u"|" + latin + wide, 0, status));
  // compile gives null for a pattern that it can't read, and the loops below would use that
  // pointer.
  ASSERT_TRUE(touching);
  for (const LanguageTables* tables : {&textTables, &templateListsA, &templateListsB})
    for (const AppLanguage language :
         {AppLanguage::japanese, AppLanguage::simplifiedChinese, AppLanguage::traditionalChinese})
      for (size_t index = 0; index < (*tables)[language].size(); ++index) {
        const std::string_view translation = (*tables)[language][index].translation;
        // Needs a name of its own, since the matcher goes on reading from it.
        const auto text = icu::UnicodeString::fromUTF8(translation);
        const std::unique_ptr<icu::RegexMatcher> matcher(touching->matcher(text, status));
        EXPECT_FALSE(matcher->find()) << translation;
      }
}
