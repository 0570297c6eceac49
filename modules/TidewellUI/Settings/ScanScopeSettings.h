#pragma once

#include <functional>

#include "TidewellUI/Session/IgnoredCleanupItem.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/Binding.h"
#include "views/View.h"

/// What the user has hidden from the results of a check, and the way to see it again.
struct IgnoredItemsSection {
  std::vector<IgnoredCleanupItem> items;
  TidewellCopy copy;
  std::function<void(const std::string& id)> onShowAgain;
  std::function<void()> onShowAllAgain;

  View body(ViewContext& context) const;

 private:
  View row(const IgnoredCleanupItem& item) const;
};

/// What a cleanup never touches.
struct ProtectedPathsSection {
  TidewellCopy copy;
  Binding<bool> isExpanded;

  View body(ViewContext& context) const;
};
