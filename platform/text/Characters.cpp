/*
 * Answers questions about single code points from ICU's Unicode data, mostly by testing their
 * general category against a mask.
 */
#include "text/Characters.h"

#include <unicode/uchar.h>

#include "foundation/Utf8.h"
#include "text/Texts.h"

namespace {

// The macro sets the one bit of the code point's category, so a mask can ask for several
// categories at once.
bool isOf(char32_t codePoint, std::uint32_t categories) {
  return U_GET_GC_MASK(static_cast<UChar32>(codePoint)) & categories;
}

}  // namespace

bool isWhiteSpace(char32_t codePoint) {
  return u_isUWhiteSpace(static_cast<UChar32>(codePoint));
}

bool isLetter(char32_t codePoint) {
  return isOf(codePoint, U_GC_L_MASK);
}

bool isLowercase(char32_t codePoint) {
  // The property is wider than the category of lower-case letters: "ª" has it too.
  return u_isULowercase(static_cast<UChar32>(codePoint));
}

bool isMark(char32_t codePoint) {
  return isOf(codePoint, U_GC_M_MASK);
}

bool isNumber(char32_t codePoint) {
  return isOf(codePoint, U_GC_N_MASK);
}

bool isControl(char32_t codePoint) {
  return isOf(codePoint, U_GC_CC_MASK);
}

bool isFormat(char32_t codePoint) {
  return isOf(codePoint, U_GC_CF_MASK);
}

bool isLineOrParagraphSeparator(char32_t codePoint) {
  return isOf(codePoint, U_GC_ZL_MASK | U_GC_ZP_MASK);
}

std::string lowercased(char32_t codePoint) {
  std::string text;
  appendUtf8(text, codePoint);
  // The std::string argument selects another overload, so this is no recursion.
  return lowercased(text);
}
