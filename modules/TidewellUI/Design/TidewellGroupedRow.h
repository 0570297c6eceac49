#pragma once

#include <optional>
#include <string>

#include "views/View.h"

/// What stands at the end of a row and tells what a press does.
class TidewellRowAccessory {
 public:
  enum class Kind { none, chevron, checkbox };

  TidewellRowAccessory() = default;
  /// The row opens something.
  static TidewellRowAccessory chevron() { return {Kind::chevron, false}; }
  /// The row can be chosen. It is read out as one check box.
  static TidewellRowAccessory checkbox(bool isOn) { return {Kind::checkbox, isOn}; }

  Kind kind() const { return kind_; }
  bool isOn() const { return isOn_; }

 private:
  TidewellRowAccessory(Kind kind, bool isOn) : kind_(kind), isOn_(isOn) {}

  Kind kind_ = Kind::none;
  bool isOn_ = false;
};

/// A row of a `TidewellGroupedList`, which gives it its ground.
struct TidewellGroupedRow {
  std::string title;
  std::optional<std::string> detail = {};
  TidewellRowAccessory accessory = {};
  /// Stands before the accessory.
  View trailing = {};

  View body(ViewContext& context) const;
};
