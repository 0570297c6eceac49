#pragma once

#include <functional>

#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// Leads from a page of details back to the Clean page, as Escape does.
struct MacCheckBackButton {
  TidewellCopy copy;
  std::function<void()> action;

  View body(ViewContext& context) const;
};

/// Puts the button above a page that has no head of its own.
View belowBackButton(const TidewellCopy& copy, std::function<void()> onBack, View page);
