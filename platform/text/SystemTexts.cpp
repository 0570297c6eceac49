/*
 * Looks up translations of English system messages in the C library's gettext catalogs. The first
 * request for a language loads its catalog, which then stays in memory for all threads behind one
 * lock. A lookup walks the table of originals and takes the translation at the same index; if that
 * fails, the English text comes back.
 */
#include "text/SystemTexts.h"

#include <cstring>
#include <map>
#include <mutex>

#include "foundation/Files.h"

namespace {

MessageCatalog catalogOf(std::string_view language) {
  const std::string_view folder = language == "zh-Hans"   ? "zh_CN"
                                  : language == "zh-Hant" ? "zh_TW"
                                                          : language;
  // Ubuntu has those of its language packs in a folder of their own.
  for (const std::string place : {"/usr/share/locale/", "/usr/share/locale-langpack/"})
    if (auto content = files::read(Path(place + std::string(folder) + "/LC_MESSAGES/libc.mo")))
      return MessageCatalog(std::move(*content));
  return MessageCatalog("");
}

}  // namespace

std::string systemText(std::string_view english, std::string_view language) {
  if (english.empty()) return {};  // Under it a file keeps notes about itself.
  static std::mutex mutex;
  static auto& catalogs = *new std::map<std::string, MessageCatalog, std::less<>>;
  const std::scoped_lock lock(mutex);
  auto catalog = catalogs.find(language);
  // A language without a file gets an entry too, so the disk is searched just once for it.
  if (catalog == catalogs.end()) catalog = catalogs.emplace(language, catalogOf(language)).first;
  return std::string(catalog->second.find(english).value_or(english));
}

std::optional<std::string_view> MessageCatalog::find(std::string_view english) const {
  constexpr std::uint32_t magic = 0x950412de;
  if (number(0) != magic) return std::nullopt;
  // Testing the last of the three is enough: if the content reaches that far, the other two were
  // readable.
  const auto count = number(8), originals = number(12), translations = number(16);
  if (!translations) return std::nullopt;
  for (size_t index = 0; index < *count; ++index) {
    // Each table entry takes 8 bytes, a length and a start. With a table at 28, entry 2 stands at
    // 44.
    const auto original = text(*originals + 8 * index);
    if (!original) return std::nullopt;
    if (*original == english) return text(*translations + 8 * index);
  }
  return std::nullopt;
}

std::optional<std::uint32_t> MessageCatalog::number(size_t at) const {
  std::uint32_t value = 0;
  if (at + sizeof value > content_.size()) return std::nullopt;
  // Copying works at any alignment and keeps the machine's byte order, so a file in the other
  // order fails the test of its first number.
  std::memcpy(&value, content_.data() + at, sizeof value);
  return value;
}

std::optional<std::string_view> MessageCatalog::text(size_t at) const {
  const auto length = number(at), start = number(at + 4);
  // A readable start implies a readable length, which stands before it. Subtracting after the
  // first comparison can't wrap: with 100 bytes and start 90, a length of 11 is refused.
  if (!start || *start > content_.size() || *length > content_.size() - *start) return std::nullopt;
  return std::string_view(content_).substr(*start, *length);
}
