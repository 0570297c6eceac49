#pragma once

#include <array>
#include <bit>
#include <cstdint>
#include <initializer_list>
#include <set>
#include <string>
#include <string_view>

#include "foundation/Path.h"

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

/// Several patterns. A name is held only against those that begin and end as it does, hardly ever any.
class NamePatterns {
 public:
  constexpr NamePatterns(std::initializer_list<std::string_view> patterns) {
    for (const std::string_view pattern : patterns) add(pattern);
  }
  constexpr void add(std::string_view pattern) {
    note(pattern.front(), byFirstLetter_);
    note(pattern.back(), byLastLetter_);
    patterns_[count_++] = pattern;
  }

  /// Whether the name is what one of them says.
  constexpr bool match(std::string_view name) const {
    if (name.empty()) return false;
    const Numbers &first = byFirstLetter_[byte(name.front())], &last = byLastLetter_[byte(name.back())];
    for (size_t part = 0; part < first.size(); ++part)
      for (std::uint64_t left = first[part] & last[part]; left != 0; left &= left - 1)
        if (matchesPattern(name, patterns_[64 * part + static_cast<size_t>(std::countr_zero(left))]))
          return true;
    return false;
  }

 private:
  using Numbers = std::array<std::uint64_t, 2>;  ///< A bit for each pattern.

  static constexpr unsigned char byte(char letter) { return static_cast<unsigned char>(letter); }
  constexpr void note(char expected, std::array<Numbers, 256>& byLetter) {
    for (size_t letter = 0; letter < byLetter.size(); ++letter)
      if (expected == '*' || byte(expected) == letter)
        byLetter[letter][count_ / 64] |= std::uint64_t{1} << count_ % 64;
  }

  std::array<std::string_view, 128> patterns_ = {};
  size_t count_ = 0;
  std::array<Numbers, 256> byFirstLetter_ = {}, byLastLetter_ = {};
};

/// What is called so in the folder, links aside.
std::set<std::string> itemsNamed(std::string_view pattern, const Path& folder);
