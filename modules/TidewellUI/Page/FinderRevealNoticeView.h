#pragma once

#include <functional>

#include "TidewellUI/Session/FinderRevealNotice.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// Stays until it's dismissed or another takes its place.
struct FinderRevealNoticeView {
  FinderRevealNotice notice;
  TidewellCopy copy;
  std::function<void()> onDismiss;

  View body(ViewContext& context) const;
};
