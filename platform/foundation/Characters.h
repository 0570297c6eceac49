#pragma once

/// Whether Unicode calls the code point a letter or a number, in any script. Marks are neither, and
/// the few letters that show nothing, such as the Hangul fillers, don't count.
///
/// For programs that do without ICU; the others find more in `text`.
bool isVisibleLetterOrNumber(char32_t codePoint);
