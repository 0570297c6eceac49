#pragma once

#include <compare>
#include <memory>
#include <string_view>

/// Orders names as readers of a language expect. Cheap to make and to copy; threads may share one.
///
///     std::ranges::stable_sort(folders, Collation::likeFileManager("de"), &Folder::displayName);
class Collation {
 public:
  /// As file managers sort: letter case ignored, digits by their value, so "item2" stands before
  /// "Item10".
  static Collation likeFileManager(std::string_view language);
  /// Letter case ignored, digits one by one as other characters. Accents count.
  static Collation ignoringCase(std::string_view language);

  std::weak_ordering compare(std::string_view left, std::string_view right) const;
  /// True when `left` stands before `right`.
  bool operator()(std::string_view left, std::string_view right) const { return compare(left, right) < 0; }

 private:
  struct Rules;
  explicit Collation(std::shared_ptr<const Rules> rules) : rules_(std::move(rules)) {}
  std::shared_ptr<const Rules> rules_;
};
