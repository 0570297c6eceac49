#pragma once

#include <functional>

#include "TidewellUI/SystemData/MacSystemDataScreenText.h"
#include "views/View.h"

struct MacSystemDataActions {
  std::function<void()> onBack;
  std::function<void()> onMeasureAgain;
  std::function<void()> onCheck;  ///< Starts a check of the storage.
  std::function<void()> onMeasureOtherAppData;
  std::function<void()> onOpenPrivacySettings;    ///< Only where words speak of Full Disk Access.
  std::optional<std::string> checkObstacle = {};  ///< Goes on, and no check can begin meanwhile.
};

/// What takes up space beside the user's own files: how much, who can reduce it, and how.
struct MacSystemDataView {
  MacSystemDataFacts facts;
  MacSystemDataActions actions;
  TidewellCopy copy;

  View body(ViewContext& context) const;

 private:
  View head() const;
  View card(const MacSystemDataScreenText& words) const;
  View rows(const MacSystemDataScreenText& words) const;
};
