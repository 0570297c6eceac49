#pragma once

#include "TidewellUI/Agents/MacNowPage.h"
#include "views/View.h"

/// The end of the page: the daily cleanup, the last check, and a button that starts one.
struct MacNowFooter {
  MacNowScreenText text;
  MacNowActions actions;

  View body(ViewContext& context) const;

 private:
  View lastCheck(ViewContext& context) const;
};
