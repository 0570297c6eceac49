#pragma once

#include <functional>

#include "TidewellUI/Page/MacSettingsRow.h"

/// What stands at the end of a row that is pressed as a whole.
class MacSettingsRowMark {
 public:
  static MacSettingsRowMark checkbox() { return MacSettingsRowMark({}); }
  /// One of several choices; `accessibilityValue` says which, as in "Choice 1 of 2".
  static MacSettingsRowMark singleChoice(std::string accessibilityValue) {
    return MacSettingsRowMark(std::move(accessibilityValue));
  }

  bool isSingleChoice() const { return choice_.has_value(); }
  std::string accessibilityValue() const { return choice_.value_or(""); }
  bool operator==(const MacSettingsRowMark&) const = default;

 private:
  explicit MacSettingsRowMark(std::optional<std::string> choice) : choice_(std::move(choice)) {}

  std::optional<std::string> choice_;
};

/// A settings row that is switched on and off, or chosen. It shows what `isOn` says and never changes it by
/// itself: that is up to `action`.
struct MacSettingsToggleRow {
  std::string title;
  std::optional<std::string> detail = {};
  MacSettingsNote::Emphasis detailEmphasis = MacSettingsNote::Emphasis::secondary;
  std::optional<MacSettingsInfo> info = {};
  bool isOn = false;
  MacSettingsRowMark mark = MacSettingsRowMark::checkbox();
  std::function<void()> action;

  View body(ViewContext& context) const;
};
