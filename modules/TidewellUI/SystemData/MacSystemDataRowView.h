#pragma once

#include <functional>

#include "TidewellUI/SystemData/MacSystemDataRow.h"
#include "views/View.h"

/// What can be done now about other apps' data that was left out.
enum class MacSystemDataConsentControl { measure, measuring, none };

/// A piece on a card of its own, which unfolds.
struct MacSystemDataRowView {
  MacSystemDataRow row;
  MacSystemDataConsentControl consentControl = {};
  std::function<void()> onMeasureOtherAppData;
  std::function<void()> onCheck;
  std::optional<std::string> checkObstacle = {};
  TidewellCopy copy;

  View body(ViewContext& context) const;

 private:
  View consent(ViewContext& context) const;
};
