#pragma once

#include <functional>

#include "TidewellUI/Page/MacSettingsRow.h"

/// A settings row that unfolds more below itself.
struct MacSettingsDisclosureRow {
  std::string title;
  std::optional<std::string> detail = {};
  /// What is read out for folded and unfolded.
  std::function<std::string(bool isExpanded)> expansionStateText;
  Binding<bool> isExpanded;
  View content;

  View body(ViewContext& context) const;
};
