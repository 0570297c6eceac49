/*
 * Turns byte counts into finished texts that other sentences can take in as they are. The
 * functions that add a bound or a total get their numbers from formattedByteCount, so a size reads
 * the same in all of them.
 */
#include "TidewellUI/Wording/SizeTexts.h"

#include <algorithm>

#include "CleanerCore/Model/ByteSizeFormatter.h"

// Negative counts show as zero: -5 gives "0 bytes". From 1024 on, the formatter picks the unit.
std::string formattedByteCount(std::int64_t bytes, const TidewellCopy& copy) {
  // The larger units are the same in all languages.
  if (bytes < 1024) return copy.text("{}byte", "{} bytes", std::max<std::int64_t>(bytes, 0));
  return ByteSizeFormatter::format(bytes, copy.locale());
}

std::string boundedSize(std::int64_t bytes, MacCheckBound bound, const TidewellCopy& copy) {
  const std::string size = formattedByteCount(bytes, copy);
  switch (bound) {
    case MacCheckBound::exact:
      return size;
    case MacCheckBound::lowerBound:
      return copy.text("최소 {}", "At least {}", size);
    case MacCheckBound::upperBound:
      return copy.text("최대 {}", "Up to {}", size);
  }
  // Reached only by a value outside the enumerators.
  return size;
}

std::string inlineSizeText(std::int64_t bytes, bool isLowerBound, const TidewellCopy& copy) {
  const std::string size = formattedByteCount(bytes, copy);
  return isLowerBound ? copy.text("최소 {}", "at least {}", size) : size;
}

std::string freeOfTotalText(std::int64_t freeBytes, std::int64_t totalBytes, const TidewellCopy& copy) {
  return copy.text("남은 공간 {} / {}", "{} free of {}", formattedByteCount(freeBytes, copy),
                   formattedByteCount(totalBytes, copy));
}
