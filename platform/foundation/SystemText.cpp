#include "foundation/SystemText.h"

#include <algorithm>
#include <charconv>
#include <fcntl.h>

#include "foundation/Files.h"

std::string systemText(const Path& path) {
  return files::read(path).value_or("");
}

std::expected<FolderNames, FileError> systemNames(const Path& path) {
  const auto folder = Descriptor::open(path, O_RDONLY | O_DIRECTORY);
  if (!folder) return std::unexpected(folder.error());
  return FolderNames::in(folder->get());
}

std::string_view valueAfter(std::string_view text, std::string_view name) {
  while (!text.empty()) {
    std::string_view line = text.substr(0, text.find('\n'));
    text.remove_prefix(std::min(line.size() + 1, text.size()));
    if (!line.starts_with(name)) continue;
    line.remove_prefix(name.size());
    return line.substr(std::min(line.find_first_not_of(" \t"), line.size()));
  }
  return {};
}

std::optional<std::int64_t> leadingNumber(std::string_view text) {
  std::int64_t number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc()) return std::nullopt;
  return number;
}

std::string_view nextWord(std::string_view& text) {
  text.remove_prefix(std::min(text.find_first_not_of(" \t\n"), text.size()));
  const std::string_view word = text.substr(0, text.find_first_of(" \t\n"));
  text.remove_prefix(word.size());
  return word;
}

std::string unescaped(std::string_view word) {
  std::string text;
  for (size_t at = 0; at < word.size(); ++at) {
    int value = 0;
    if (word[at] == '\\' && at + 3 < word.size()
        && std::from_chars(&word[at + 1], &word[at + 1] + 3, value, 8).ptr == &word[at + 1] + 3) {
      text += static_cast<char>(value);
      at += 3;
    } else {
      text += word[at];
    }
  }
  return text;
}
