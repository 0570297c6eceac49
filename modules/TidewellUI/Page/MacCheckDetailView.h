#pragma once

#include <functional>
#include <optional>
#include <string>

#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// A page that shows one line of a check in detail. Its content scrolls between the title and a foot, which
/// always stay in sight.
struct MacCheckDetailView {
  std::string title;
  std::optional<std::string> summary = {};
  /// Beside the title.
  View control = {};
  TidewellCopy copy;
  std::function<void()> onBack;
  View content;
  View footer = {};

  View body(ViewContext& context) const;
};
