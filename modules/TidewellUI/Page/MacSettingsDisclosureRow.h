#pragma once

#include "TidewellUI/Page/MacSettingsRow.h"

/// A settings row that unfolds more below itself.
struct MacSettingsDisclosureRow {
  std::string title;
  std::optional<std::string> detail = {};
  Binding<bool> isExpanded;
  View content;

  View body(ViewContext& context) const;
};
