#pragma once

#include "TidewellUI/Agents/MacNowScreenText.h"
#include "views/View.h"

/// The earlier notices of an agent.
struct MacNowNoticeRows {
  std::vector<MacNowScreenText::NoticeRow> rows;

  View body(ViewContext& context) const;
};

/// A pile of things that can be made again. Pressing it shows where it is.
struct MacNowPileRow {
  MacNowScreenText::Pile pile;
  std::function<void()> action;

  View body(ViewContext& context) const;
};
