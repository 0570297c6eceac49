#pragma once

#include <optional>
#include <string>

#include "views/View.h"

/// Shows a short value, such as a status, beside its title or below it. Whoever places it gives it its
/// margins.
struct MacSettingsValueRow {
  std::string title;
  std::string value;
  std::optional<std::string> detail = {};

  View body(ViewContext& context) const;
};
