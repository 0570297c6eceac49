#pragma once

#include "TidewellUI/Agents/MacNowScreenText.h"
#include "views/View.h"

/// The end of the page: the daily cleanup, the last check, and a button that starts one.
struct MacNowFooter {
  MacNowScreenText text;
  std::function<void()> onStartCheck;
  std::function<void()> onOpenSettings;
  std::function<void()> onShowCheckResult = {};  ///< Only while there is one.

  View body(ViewContext& context) const;

 private:
  View lastCheck(ViewContext& context) const;
};
