#pragma once

#include <optional>
#include <string>

#include "TidewellUI/Page/MacSettingsInfoKey.h"
#include "TidewellUI/Page/MacSettingsNote.h"

/// What a settings row says: a title, and perhaps a line below it.
struct MacSettingsRowText {
  std::string title;
  std::optional<std::string> detail = {};
  MacSettingsNote::Emphasis detailEmphasis = MacSettingsNote::Emphasis::secondary;

  View body(ViewContext& context) const;
};

/// A settings row with a control at its end, or below its text where there is no room beside it:
///
///     MacSettingsRow{.title = "Language", .trailing = picker(…)}
struct MacSettingsRow {
  std::string title;
  std::optional<std::string> detail = {};
  std::optional<MacSettingsInfo> info = {};
  /// Leaves room for an info button, so that the control stands in line with those of other rows.
  bool reservesInfoSlot = false;
  View trailing = {};

  View body(ViewContext& context) const;
};

/// The margins and the least height that all rows of a group share.
Modifier settingsRowFrame();
