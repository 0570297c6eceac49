#pragma once

#include <optional>
#include <string>

#include "views/View.h"

/// The heading of a section of settings.
struct MacSettingsSectionHeader {
  std::string title;

  View body(ViewContext& context) const;
};

/// Settings rows on a card of their own, with lines between them.
struct MacSettingsGroup {
  std::optional<std::string> title = {};
  View rows;

  View body(ViewContext& context) const;
};
