/*
 * Cuts texts and translations out of one block of characters by start and lengths, and finds a
 * text by halving the sorted entries.
 */
#include "TidewellUI/Language/TranslationCatalog.h"

#include <algorithm>

TranslationTable::Pair TranslationTable::operator[](size_t index) const {
  const Entry& entry = entries_[index];
  const char* english = texts_ + entry.start;
  return {{english, entry.englishLength}, {english + entry.englishLength, entry.translationLength}};
}

std::optional<std::string_view> TranslationTable::find(std::string_view english) const {
  const auto englishOf = [&](const Entry& entry) {
    return std::string_view(texts_ + entry.start, entry.englishLength);
  };
  const auto found = std::ranges::lower_bound(entries_, english, {}, englishOf);
  // The search stops at the first entry that isn't smaller, which can be another text.
  if (found == entries_.end() || englishOf(*found) != english) return std::nullopt;
  return (*this)[found - entries_.begin()].translation;
}
