#include "foundation/VisibleText.h"

#include "foundation/Utf8.h"

namespace {

/// True for what shows nothing itself, but makes a name look like another. Joiners and variation selectors do
/// that, too, and stay: real names and emoji need them.
bool isHiddenMark(char32_t c) {
  const auto isAmong = [c](char32_t first, char32_t last) { return c >= first && c <= last; };
  return c < 0x20 || isAmong(0x7F, 0x9F)                        // Control characters.
         || isAmong(0x2028, 0x2029)                             // Line and paragraph breaks.
         || c == 0x061C || isAmong(0x200E, 0x200F)              // Marks of a direction,
         || isAmong(0x202A, 0x202E) || isAmong(0x2066, 0x2069)  // and what turns it.
         || c == 0x00AD || c == 0x200B || c == 0xFEFF           // Where a line may or mustn't break,
         || isAmong(0x2060, 0x2064);                            // and signs of formulas that nobody sees.
}

}  // namespace

std::string visibleText(std::string_view name) {
  std::string visible;
  for (size_t at = 0; at < name.size();) {
    const Utf8Step step = nextUtf8(name, at);
    appendUtf8(visible, isHiddenMark(step.codePoint) ? U'\uFFFD' : step.codePoint);
    at += step.length;
  }
  return visible;
}
