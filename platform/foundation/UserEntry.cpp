#include "foundation/UserEntry.h"

#include <vector>

std::optional<std::string> userEntry(std::uint32_t user, char* passwd::* text) {
  std::vector<char> texts(16 * 1024);
  passwd entry;
  passwd* found = nullptr;
  if (getpwuid_r(user, &entry, texts.data(), texts.size(), &found) != 0 || !found) return std::nullopt;
  return found->*text;
}

std::string userName(std::uint32_t user) {
  return userEntry(user, &passwd::pw_name).value_or(std::to_string(user));
}
