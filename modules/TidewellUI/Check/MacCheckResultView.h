#pragma once

#include <functional>
#include <set>

#include "TidewellUI/Check/MacCheckBundleProjection.h"
#include "TidewellUI/Page/MacCleanColumn.h"
#include "TidewellUI/Wording/MacCheckDetailRoute.h"
#include "foundation/Date.h"

struct MacCheckResultFacts {
  MacCheckBundleProjection projection;
  std::optional<Date> checkedAt = {};
  /// What there is to say about the last move or restore.
  std::vector<std::string> news = {};
  std::optional<std::string> accessNote = {};
  /// What people would miss, and why it isn't there: `MacCheckLeftOut::lines`.
  std::vector<std::string> leftOut = {};
  /// Goes on, and nothing can be moved meanwhile.
  std::optional<std::string> obstacle = {};
  /// The same for another check.
  std::optional<std::string> checkObstacle = {};
  /// What an undo has just brought back. It lights up once, and the first has the focus.
  std::set<MacCheckBundle> returnedBundles = {};
};

struct MacCheckResultActions {
  std::function<void(MacCheckBundle)> onToggleBundle;
  std::function<void()> onLookAtAppCaches;
  std::function<void(MacCheckDetailRoute)> onOpenDetail;
  std::function<void()> onMove;
  std::function<void()> onCheckAgain;
  /// Only where the desktop has such settings.
  std::function<void()> onOpenAccessSettings = {};
};

/// The result of a check: what can be chosen right here, and what is looked through on pages of its own.
struct MacCheckResultView {
  MacCheckResultFacts facts;
  MacCheckResultActions actions;
  TidewellCopy copy;

  MacCleanColumn column() const;

 private:
  bool isEmpty() const;
  bool hasReadyBundle() const;
  /// How much can be moved, or that there is nothing.
  std::string foundText() const;
  std::optional<std::string> foundOfText() const;
  MacCleanRingCentre centre() const;
  View notes() const;
  View list() const;
  View bundleRows() const;
  View choiceRows() const;
  View checkAgainButton() const;
};
