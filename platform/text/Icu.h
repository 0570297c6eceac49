#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unicode/locid.h>
#include <unicode/unistr.h>
#include <unordered_map>

/// What the sources of this folder share about ICU. Not for use outside of it.
namespace icuSupport {

/// Throws when ICU failed, which only a broken installation or missing memory can bring about.
void require(UErrorCode status);

/// The locale of a language code such as "ko" or "zh-Hant"; never that of the process.
icu::Locale locale(std::string_view language);

icu::UnicodeString utf16(std::string_view text);
std::string utf8(const icu::UnicodeString& text);

/// ICU's tools are slow to make and most of them serve one thread at a time. So each thread makes
/// one for each `key`, at first need, and keeps it.
template <class Make>
auto& cached(const std::string& key, Make make) {
  using Pointer = std::invoke_result_t<Make>;
  thread_local std::unordered_map<std::string, Pointer> made;
  Pointer& pointer = made[key];
  if (!pointer) pointer = make();
  return *pointer;
}

}  // namespace icuSupport
