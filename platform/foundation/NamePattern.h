#pragma once

#include <string_view>

/// Whether `name` is what the pattern says, in which each "*" stands for any text: "Xorg.*.log*".
constexpr bool matchesPattern(std::string_view name, std::string_view pattern) {
  // Nearly all names are told apart by their first or last letter.
  const auto differ = [](char letter, char expected) { return expected != '*' && letter != expected; };
  if (!name.empty() && !pattern.empty()
      && (differ(name.front(), pattern.front()) || differ(name.back(), pattern.back())))
    return false;
  const size_t star = pattern.find('*');
  if (star == std::string_view::npos) return name == pattern;
  if (!name.starts_with(pattern.substr(0, star))) return false;
  const std::string_view rest = pattern.substr(star + 1);
  if (!rest.contains('*')) return name.size() >= star + rest.size() && name.ends_with(rest);
  for (size_t at = star; at <= name.size(); ++at)
    if (matchesPattern(name.substr(at), rest)) return true;
  return false;
}
