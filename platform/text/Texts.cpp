#include "text/Texts.h"

#include <algorithm>
#include <cstring>
#include <unicode/brkiter.h>
#include <unicode/bytestream.h>
#include <unicode/casemap.h>
#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/utext.h>

#include "foundation/Ascii.h"
#include "foundation/Utf8.h"
#include "text/Characters.h"
#include "text/Icu.h"

using icuSupport::require;

namespace {

/// Hands `map` the stretches of valid UTF-8 and copies the bytes between them: ICU would turn each of
/// those into U+FFFD.
template <class Map>
std::string mapValid(std::string_view text, Map map) {
  std::string result;
  result.reserve(text.size());
  icu::StringByteSink<std::string> sink(&result);
  auto mapStretch = [&](std::string_view stretch) {
    UErrorCode status = U_ZERO_ERROR;
    map(icu::StringPiece(stretch.data(), static_cast<int>(stretch.size())), sink, status);
    require(status);
  };
  if (isValidUtf8(text)) {
    mapStretch(text);
    return result;
  }
  size_t start = 0;
  for (size_t at = 0; at < text.size();) {
    const Utf8Step step = nextUtf8(text, at);
    if (!step.isValid) {
      mapStretch(text.substr(start, at - start));
      result += text[at];
      start = at + 1;
    }
    at += step.length;
  }
  mapStretch(text.substr(start));
  return result;
}

bool isAscii(std::string_view text) {
  // Eight bytes at a time: sorting asks this of each text again and again.
  std::uint64_t bits = 0, eight = 0;
  for (; text.size() >= sizeof eight; text.remove_prefix(sizeof eight)) {
    std::memcpy(&eight, text.data(), sizeof eight);
    bits |= eight;
  }
  for (const char byte : text) bits |= static_cast<unsigned char>(byte);
  return (bits & 0x8080808080808080) == 0;
}

}  // namespace

std::string_view trimmed(std::string_view text) {
  size_t start = text.size();
  size_t end = start;
  for (size_t at = 0; at < text.size();) {
    const Utf8Step step = nextUtf8(text, at);
    if (!isWhiteSpace(step.codePoint)) {
      start = std::min(start, at);
      end = at + step.length;
    }
    at += step.length;
  }
  return text.substr(start, end - start);
}

std::vector<std::string_view> splitIntoCharacters(std::string_view text) {
  icu::BreakIterator& breaks = icuSupport::cached("", [] {
    UErrorCode status = U_ZERO_ERROR;
    std::unique_ptr<icu::BreakIterator> made(
        icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), status));
    require(status);
    return made;
  });
  UErrorCode status = U_ZERO_ERROR;
  UText view = UTEXT_INITIALIZER;
  utext_openUTF8(&view, text.data(), static_cast<std::int64_t>(text.size()), &status);
  breaks.setText(&view, status);
  utext_close(&view);
  require(status);

  std::vector<std::string_view> characters;
  for (int start = breaks.first(), end = breaks.next(); end != icu::BreakIterator::DONE;
       start = end, end = breaks.next())
    characters.push_back(text.substr(start, end - start));
  return characters;
}

std::string lowercased(std::string_view text) {
  if (isAscii(text)) return asciiLowercased(text);
  return mapValid(text, [](icu::StringPiece valid, icu::ByteSink& sink, UErrorCode& status) {
    icu::CaseMap::utf8ToLower("", 0, valid, sink, nullptr, status);
  });
}

std::string caseFolded(std::string_view text) {
  if (isAscii(text)) return asciiLowercased(text);
  return mapValid(text, [](icu::StringPiece valid, icu::ByteSink& sink, UErrorCode& status) {
    icu::CaseMap::utf8Fold(0, valid, sink, nullptr, status);
  });
}

std::string withPlainDigits(std::string_view text) {
  std::string plain;
  for (size_t at = 0; at < text.size();) {
    const Utf8Step step = nextUtf8(text, at);
    const int digit = u_charDigitValue(static_cast<UChar32>(step.codePoint));
    plain += digit < 0 ? std::string(text.substr(at, step.length)) : std::to_string(digit);
    at += step.length;
  }
  return plain;
}

std::string composed(std::string_view text) {
  if (isAscii(text)) return std::string(text);
  return mapValid(text, [](icu::StringPiece valid, icu::ByteSink& sink, UErrorCode& status) {
    if (const icu::Normalizer2* form = icu::Normalizer2::getNFCInstance(status))
      form->normalizeUTF8(0, valid, sink, nullptr, status);
  });
}

std::weak_ordering compareComposed(std::string_view left, std::string_view right) {
  if (left == right) return std::weak_ordering::equivalent;
  if (isAscii(left) && isAscii(right)) return left <=> right;
  // Bytes of UTF-8 stand in the order of the code points.
  return composed(left) <=> composed(right);
}
