#include "CleanerCore/Insights/CopyNames.h"

#include <algorithm>
#include <set>
#include <string>
#include <utility>

#include "text/Texts.h"

namespace {

/// What they call a copy in the languages of the interface, in lower case. "#" is a number.
constexpr std::string_view words[] = {
    // English
    "copy", "another copy", "#st copy", "#nd copy", "#rd copy", "#th copy",
    // German
    "kopie", "noch eine kopie", "#. kopie",
    // French
    "copie", "copier", "autre copie", "#e copie",
    // Spanish
    "copia", "copiar", "otra copia", "#ª copia", "#.ª copia",
    // Japanese
    "コピー", "コピー_#", "のコピー", "別のコピー", "# をコピー", "#番目のコピー", "# 番目のコピー",
    // Korean
    "사본", "복사본", "다른 사본", "또 다른 사본", "#번째 사본",
    // Chinese
    "副本", "另一个副本", "第 # 个副本", "复件", "另一个复件", "第 # 个复件", "复制", "拷贝", "另一個副本",
    "第 # 個副本", "複製", "拷貝", "的複本"};

/// What stands around such a word.
constexpr std::pair<std::string_view, std::string_view> forms[] = {
    {" (", ")"}, {" (", " #)"}, {"（", "）"}, {"（", " #）"},
    {" ", ""},   {" ", " #"},   {" - ", ""},  {" - ", " (#)"}};

std::set<std::string> allAdditions() {
  std::set<std::string> additions = {" (#)", "(#)"};
  for (const std::string_view word : words)
    for (const auto& [before, after] : forms)
      additions.insert(std::string(before).append(word).append(after));
  return additions;
}

/// With "#" in the place of a number that counts copies. Nobody makes a hundred, so "(1080)" is none.
std::string withoutCount(std::string text) {
  constexpr std::string_view digits = "0123456789";
  const size_t start = text.find_first_of(digits);
  if (start == text.npos || text[start] == '0') return text;
  const size_t length = std::min(text.find_first_not_of(digits, start), text.size()) - start;
  return length > 2 ? text : text.replace(start, length, "#");
}

}  // namespace

bool isNameOfCopy(std::string_view name, std::string_view original) {
  static const auto& additions = *new std::set<std::string>(allAdditions());
  const auto same = static_cast<size_t>(std::ranges::mismatch(original, name).in1 - original.begin());
  const std::string_view ending = original.substr(same);
  // They add it at the end, before what tells the kind of the file.
  if (!ending.empty() && !ending.starts_with('.')) return false;
  if (name.size() <= original.size() || !name.ends_with(ending)) return false;
  const std::string_view added = name.substr(same, name.size() - original.size());
  return additions.contains(withoutCount(lowercased(composed(added))));
}
