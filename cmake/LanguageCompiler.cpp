// Checks the translations and turns them into constant tables that are compiled into the program:
//
//     compile-languages FOLDER OUTPUT
//
// FOLDER holds a gettext file for each language but Korean and English, and another one in "unshown"; the
// README.md there explains them. Every fault is reported with its file and line, and then nothing is written.

#include <fstream>
#include <iostream>
#include <map>
#include <optional>
#include <sstream>
#include <string>
#include <vector>

#include "TidewellUI/Language/AppLanguage.h"
#include "TidewellUI/Language/TidewellCopyTranslationTemplate.h"
#include "foundation/Utf8.h"

namespace {

// `line` is where the entry begins, at its msgctxt or, without one, its msgid. Faults are reported
// there.
struct Entry {
  std::string context, english, translation;
  int line = 0;
};

/// The entries of one language's file, and what is wrong with it.
class TranslationFile {
 public:
  explicit TranslationFile(std::string path) : path_(std::move(path)) {
    read();
    if (!isSound_) return;  // The entries behind an unreadable line mean nothing.
    // Goes on after a faulty entry, so one run reports the faults of all entries. read(), in
    // contrast, stops at the first line it can't make out.
    for (Entry& entry : entries_) add(entry);
  }

  /// What both files hold stands as in this one.
  void append(const TranslationFile& other) {
    // insert leaves keys that are there already untouched. The lists are joined end to end, with
    // this file's sentences first.
    texts.insert(other.texts.begin(), other.texts.end());
    listA.insert(listA.end(), other.listA.begin(), other.listA.end());
    listB.insert(listB.end(), other.listB.begin(), other.listB.end());
    isSound_ &= other.isSound_;
  }

  std::map<std::string, std::string> texts;
  std::vector<std::pair<std::string, std::string>> listA, listB;

  bool isSound() const { return isSound_; }

 private:
  // Returns nothing, so that callers can report and leave in one statement. One report is enough
  // to keep main from writing the output.
  void report(int line, const std::string& fault) {
    std::cerr << path_ << ':' << line << ": error: " << fault << '\n';
    isSound_ = false;
  }

  void read() {
    std::ifstream input(path_);
    if (!input) return report(0, "cannot be read");
    // Points into the last entry, which push_back may move elsewhere, so it is set anew right
    // after each push_back. It stays set after a keyword line so that further quoted lines can add
    // to the same text.
    std::string* field = nullptr;
    // False from the beginning of an entry until its msgstr.
    bool isComplete = true;
    int number = 0;
    for (std::string line; std::getline(input, line);) {
      ++number;
      if (!isValidUtf8(line)) return report(number, "not UTF-8");
      if (line.empty() || line.starts_with('#')) continue;
      std::string_view rest = line;
      const auto starts = [&](std::string_view keyword) {
        if (!rest.starts_with(keyword)) return false;
        rest.remove_prefix(keyword.size());
        return true;
      };
      // An entry begins with msgctxt, or with msgid when none is open. After a msgctxt the msgid
      // therefore joins the open entry. The second test doesn't consume the keyword, which is
      // still needed to move `field` on to the English text.
      if (starts("msgctxt ") || (isComplete && rest.starts_with("msgid "))) {
        if (!isComplete) return report(number, "the entry before has no translation line");
        entries_.push_back({.line = number});
        isComplete = false;
        field = &entries_.back().context;
      }
      if (starts("msgid ")) field = &entries_.back().english;
      if (starts("msgstr ")) {
        if (isComplete) return report(number, "a translation without an English text");
        field = &entries_.back().translation;
        isComplete = true;
      }
      // Handles the text behind a keyword and also a line with nothing but a quoted text, as
      // gettext files split long ones: `msgid "Free "` and then `"space"` give "Free space". A
      // quoted line before any keyword is refused, as `field` is still null.
      if (!field || !appendQuoted(*field, rest))
        return report(number, "expected msgctxt, msgid or msgstr with a text in double quotes");
    }
    if (!isComplete) return report(number, "the last entry has no translation line");
    if (!entries_.empty() && entries_.front().english.empty())
      entries_.erase(entries_.begin());  // The header.
    if (entries_.empty()) report(number, "no translations");
  }

  static bool appendQuoted(std::string& text, std::string_view quoted) {
    // The closing quote must be the very last character, so a trailing space is a fault.
    if (quoted.size() < 2 || quoted.front() != '"' || quoted.back() != '"') return false;
    quoted = quoted.substr(1, quoted.size() - 2);
    for (size_t at = 0; at < quoted.size(); ++at) {
      if (quoted[at] == '"') return false;
      if (quoted[at] != '\\') {
        text += quoted[at];
        continue;
      }
      // Steps on to the character behind the backslash. In `"a\"` the backslash stands last, so it
      // would have escaped the closing quote, and the line is refused.
      if (++at == quoted.size()) return false;
      if (quoted[at] != 'n' && quoted[at] != '"' && quoted[at] != '\\') return false;
      text += quoted[at] == 'n' ? '\n' : quoted[at];
    }
    return true;
  }

  /// Puts an entry into the tables that its context names.
  void add(Entry& entry) {
    if (entry.translation.empty()) return report(entry.line, "not translated: " + entry.english);
    const std::string& context = entry.context;
    if (context == "list A") return addSentence(entry, listA);
    if (context == "list B" || context == "list B, repeated") return addSentence(entry, listB);

    if (context != "text") return report(entry.line, "there is no table \"" + context + '"');
    // An empty translation counts as missing above, so "{}" is how a file says that a text is
    // meant to be empty in its language. It must be cleared before the entry goes into the tables.
    if (entry.translation == "{}") entry.translation.clear();
    if (const auto fault = faultOfHoles(entry)) return report(entry.line, *fault);
    if (!known_.insert({entry.english, entry}).second)
      return report(entry.line, "stands in line " + std::to_string(known_[entry.english].line) + " already");
    texts[entry.english] = entry.translation;
  }

  /// What is wrong with the holes of a text that has "{}" for each value, as the sources write it.
  static std::optional<std::string> faultOfHoles(const Entry& entry) {
    // The sources write bare holes, the template wants numbered ones: "{} of {}" becomes "{0} of
    // {1}". The translation can then name them in an order of its own. A text without holes isn't
    // parsed at all.
    std::string numbered;
    int count = 0;
    std::string_view rest = entry.english;
    for (size_t at; (at = rest.find("{}")) != rest.npos; rest.remove_prefix(at + 2))
      numbered.append(rest.substr(0, at)).append('{' + std::to_string(count++) + '}');
    if (count == 0) return std::nullopt;
    const auto made = TidewellCopyTranslationTemplate::parse(numbered.append(rest), entry.translation);
    return made ? std::nullopt : std::optional(made.error());
  }

  void addSentence(const Entry& entry, std::vector<std::pair<std::string, std::string>>& list) {
    const auto made = TidewellCopyTranslationTemplate::parse(entry.english, entry.translation);
    if (!made) return report(entry.line, made.error());
    const auto [before, isNew] = known_.insert({context(list) + entry.english, entry});
    const bool isRepeated = entry.context.ends_with("repeated");
    // Two faults in one test: a sentence marked as repeated must have been there before, and an
    // unmarked one must not.
    if (isNew == isRepeated)
      return report(entry.line, isNew ? "repeats no sentence of the list"
                                      : "stands in line " + std::to_string(before->second.line) + " already");
    if (before->second.translation != entry.translation)
      return report(entry.line, "translated otherwise in line " + std::to_string(before->second.line));
    // A repeated sentence is added again, so the list keeps one element for each entry of the
    // file, in the file's order.
    list.emplace_back(entry.english, entry.translation);
    if (entry.english.find("{}") == entry.english.npos)
      texts.insert({withPlainHoles(entry.english), entry.translation});
  }

  /// The sentence as the sources have it, with "{}" for each value.
  static std::string withPlainHoles(std::string_view english) {
    std::string plain;
    // "{0} free of {1}" becomes "{} free of {}". Every "{" needs a "}" behind it: otherwise find
    // gives npos, adding 1 makes 0, and the loop would never end.
    for (size_t open; (open = english.find('{')) != english.npos;
         english.remove_prefix(english.find('}') + 1))
      plain.append(english.substr(0, open)).append("{}");
    return plain.append(english);
  }

  /// Keeps the sentences of the two lists and the whole texts apart.
  std::string context(const std::vector<std::pair<std::string, std::string>>& list) const {
    // Compares addresses, so it must be given the member itself and not a copy.
    return &list == &listA ? "A\n" : "B\n";
  }

  std::string path_;
  bool isSound_ = true;
  std::vector<Entry> entries_;
  // Whole texts by their English, sentences by context() and their English. Kept for the line
  // numbers and translations that later entries are compared with.
  std::map<std::string, Entry> known_;
};

std::string literal(std::string_view text) {
  std::string written = "\"";
  for (const char byte : text) {
    if (byte == '"' || byte == '\\') written += '\\';
    written += byte == '\n' ? "\\n" : std::string(1, byte);
  }
  return written + '"';
}

/// Writes the constants of one table and returns the expression that makes it.
template <class Pairs>
std::string writeTable(std::ostream& output, const std::string& name, const Pairs& pairs) {
  // An array can't have zero elements, so an empty table gets no constants.
  if (pairs.empty()) return "{}";
  std::string texts, entries;
  size_t start = 0;
  for (const auto& [english, translation] : pairs) {
    texts += "\n    " + literal(english) + ' ' + literal(translation);
    // Each entry is the start and the two lengths, in bytes. "Yes"/"Ja" and "No"/"Nein" give {0,
    // 3, 2} and {5, 2, 4}, and the next pair would start at 11. The lengths are those of the
    // unescaped texts, as a line break written as \n is one byte in the compiled array.
    entries += "{" + std::to_string(start) + ", " + std::to_string(english.size()) + ", "
               + std::to_string(translation.size()) + "}, ";
    start += english.size() + translation.size();
  }
  output << "constexpr char " << name << "Texts[] =" << texts << ";\n"
         << "constexpr TranslationTable::Entry " << name << "Entries[] = {" << entries << "};\n\n";
  return "{" + name + "Texts, " + name + "Entries}";
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 3) {
    std::cerr << "usage: compile-languages FOLDER OUTPUT\n";
    return 2;
  }
  const std::string folder = arguments[1];

  bool isSound = true;
  std::string textTables, templateListsA, templateListsB;
  // Collected in memory first, so that a fault in any language leaves an existing output file as
  // it was.
  std::ostringstream output;
  output << "// Made by the build from the files in resources/languages.\n\n"
            "#include \"TidewellUI/Language/TranslationCatalog.h\"\n\nnamespace {\n\n";
  for (const AppLanguage language : allCases<AppLanguage>()) {
    if (language == AppLanguage::korean || language == AppLanguage::english) {  // They stand in the code.
      // The empty tables hold the place of these languages, because the tables stand in the order
      // of allCases.
      for (std::string* tables : {&textTables, &templateListsA, &templateListsB}) *tables += "{}, ";
      continue;
    }
    const std::string code(rawValue(language));
    TranslationFile file(folder + '/' + code + ".po");
    file.append(TranslationFile(folder + "/unshown/" + code + ".po"));
    isSound &= file.isSound();
    std::string name = code;
    // The code becomes part of the names of constants, where a hyphen isn't allowed: "xx-YY" turns
    // into "xxYY".
    std::erase(name, '-');
    textTables += writeTable(output, name + "Text", file.texts) + ", ";
    templateListsA += writeTable(output, name + "ListA", file.listA) + ", ";
    templateListsB += writeTable(output, name + "ListB", file.listB) + ", ";
  }
  output << "}  // namespace\n\n"
         << "constinit const LanguageTables textTables{{{" << textTables << "}}};\n"
         << "constinit const LanguageTables templateListsA{{{" << templateListsA << "}}};\n"
         << "constinit const LanguageTables templateListsB{{{" << templateListsB << "}}};\n";
  // Checked after the loop, so that the faults of all languages are reported in one run.
  if (!isSound) return 1;
  std::ofstream file(arguments[2]);
  file << output.str();
  return file.flush() ? 0 : 1;
}
