/*
 * Finds the program's bundle of resources, reads one table of texts for each language from it and
 * answers from memory. The first lookup or `readFiles` fills the tables of the main bundle, which
 * all localizers share; after that no file is read. A file that is missing or can't be read leaves
 * its table empty, so its texts come from the English one.
 */
#include "TidewellUI/Language/TidewellLocalizer.h"

#include <algorithm>

#include "foundation/Files.h"

namespace {

/// Under which names the bundle of resources can lie there.
constexpr std::string_view resourceBundleNames[] = {"Tidewell_TidewellUI.bundle",
                                                    "TidewellAppStoreModules_TidewellUI.bundle",
                                                    "TidewellDeveloperIDModules_TidewellUI.bundle"};
constexpr std::string_view fileName = "Localizable.strings";

std::map<std::string, std::string, std::less<>> readTable(const Path& file) {
  const auto bytes = files::read(file);
  const auto list = bytes ? PropertyList::parse(*bytes) : std::nullopt;
  if (!list || !list->dictionary()) return {};

  std::map<std::string, std::string, std::less<>> table;
  for (const auto& [key, value] : *list->dictionary()) {
    // A single value that isn't text drops the whole table, so this language falls back as if it
    // had no file.
    if (!value.text()) return {};
    table.emplace(key, *value.text());
  }
  return table;
}

}  // namespace

std::optional<Bundle> interfaceResources(const Bundle& program) {
  for (const std::string_view name : resourceBundleNames) {
    // The names are the outer loop, so an earlier name beside the program wins over a later one
    // inside it.
    for (const Path& folder : {program.resources(), program.path(), program.path().parent()}) {
      const Bundle bundle(folder / name);
      const auto hasTable = [&](AppLanguage language) {
        return bundle.resource(fileName, rawValue(language)).has_value();
      };
      if (std::ranges::any_of(allCases<AppLanguage>(), hasTable)) return bundle;
    }
  }
  return std::nullopt;
}

std::string TidewellLocalizer::string(TidewellI18nKey key, const std::vector<std::string>& arguments) const {
  constexpr std::string_view hole = "%@";
  std::string text = lookup(rawValue(key), language_);
  size_t at = 0;
  for (const std::string& argument : arguments) {
    at = text.find(hole, at);
    if (at == text.npos) break;
    text.replace(at, hole.size(), argument);
    // The search goes on behind what was put in, so a "%@" within an argument stays: "%@ %@" with
    // "%@" and "b" gives "%@ b". Arguments without a place are dropped, and places without an
    // argument remain.
    at += argument.size();
  }
  return text;
}

const TidewellStringsTables& TidewellLocalizer::tables() {
  static const TidewellStringsTables tables(Bundle::main());
  return tables;
}

std::string TidewellLocalizer::lookup(std::string_view key, AppLanguage language) {
  return tables().lookup(key, language);
}

TidewellStringsTables::TidewellStringsTables(const Bundle& program) {
  const auto bundle = interfaceResources(program);
  if (!bundle) return;
  // The language's number is its place in the array, so the cases must be numbered from 0 without
  // gaps.
  for (const AppLanguage language : allCases<AppLanguage>())
    if (const auto file = bundle->resource(fileName, rawValue(language)))
      tables_[static_cast<size_t>(language)] = readTable(*file);
}

std::string TidewellStringsTables::lookup(std::string_view key, AppLanguage language) const {
  for (const AppLanguage one : {language, AppLanguage::english}) {
    const auto& table = tables_[static_cast<size_t>(one)];
    const auto found = table.find(key);
    // An empty text counts as missing, so an unfinished entry shows English rather than a blank.
    if (found != table.end() && !found->second.empty()) return found->second;
  }
  constexpr std::string_view mark = "‼️";
  return std::string(mark).append(key).append(mark);
}
