#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/// What the system says in the language in place of an English text of its own ("Permission denied"); that
/// text itself where it has no translation. Unlike `strerror`, it doesn't need the language to be the
/// session's.
std::string systemText(std::string_view english, std::string_view language);

/// Translations as gettext lays them out in a file (".mo").
class MessageCatalog {
 public:
  /// What isn't such a file has no translations.
  explicit MessageCatalog(std::string content) : content_(std::move(content)) {}

  std::optional<std::string_view> find(std::string_view english) const;

 private:
  std::optional<std::uint32_t> number(size_t at) const;
  /// The text whose length and place stand at `at`.
  std::optional<std::string_view> text(size_t at) const;

  std::string content_;
};
