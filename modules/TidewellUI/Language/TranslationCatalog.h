#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "TidewellUI/Language/AppLanguage.h"

/// English texts with their translations into one language, as they lie in the program file. Nothing
/// is built or copied at run time, so a language that nobody reads takes no memory.
class TranslationTable {
 public:
  struct Entry {
    std::uint32_t start;  ///< Where the English text starts in `texts`; the translation follows it.
    std::uint16_t englishLength, translationLength;
  };
  struct Pair {
    std::string_view english, translation;
  };

  constexpr TranslationTable() = default;
  constexpr TranslationTable(const char* texts, std::span<const Entry> entries)
      : texts_(texts), entries_(entries) {}

  size_t size() const { return entries_.size(); }
  Pair operator[](size_t index) const;

  /// The translation of exactly this text, in a table that is sorted by the English texts.
  std::optional<std::string_view> find(std::string_view english) const;

 private:
  const char* texts_ = nullptr;
  std::span<const Entry> entries_;
};

/// A table for each language. Those of Korean and English are empty, since their texts stand in the code.
struct LanguageTables {
  std::array<TranslationTable, allCases<AppLanguage>().size()> tables;
  const TranslationTable& operator[](AppLanguage language) const {
    return tables[static_cast<size_t>(language)];
  }
};

/// Whole texts.
extern const LanguageTables textTables;
/// Sentences with holes, in the order in which they are tried.
extern const LanguageTables templateListsA;
/// Sentences with holes that are tried after those.
extern const LanguageTables templateListsB;
