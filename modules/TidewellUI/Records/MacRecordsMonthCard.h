#pragma once

#include <functional>

#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Records/MacRecordsScreenText.h"
#include "views/View.h"

/// A month of the history, whose days can be picked.
struct MacRecordsMonthCard {
  MacRecordsScreenText::Month month;
  std::function<void(MacRecordsScreenText::CalendarSelection)> onSelect;

  View body(ViewContext& context) const;

 private:
  View navigation(ViewContext& context) const;
  View arrow(TidewellSymbol symbol, const std::string& title,
             const std::optional<MacRecordsScreenText::CalendarSelection>& target) const;
  View days(ViewContext& context) const;
};
