#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

namespace re2 {
class RE2;
}

/// A regular expression, compiled once and shared by any number of threads.
///
/// The time of a search grows with the length of the text and never explodes, however many open
/// groups the expression has. So there are no back references and no look-around. As in ICU, "."
/// stops at every kind of line break, "$" also matches before a last one, and "\d" is any decimal
/// digit of Unicode.
class Pattern {
 public:
  /// Nothing when the expression is not valid.
  static std::optional<Pattern> compile(std::string_view expression);

  /// What the whole expression matched, then what each group did; a group that took no part is
  /// empty, which is not the same as an empty text.
  using Match = std::vector<std::optional<std::string_view>>;

  /// The first match anywhere in the text. Its parts live as long as the text.
  std::optional<Match> firstMatch(std::string_view text) const;

 private:
  explicit Pattern(std::shared_ptr<const re2::RE2> expression) : expression_(std::move(expression)) {}
  std::shared_ptr<const re2::RE2> expression_;
};
