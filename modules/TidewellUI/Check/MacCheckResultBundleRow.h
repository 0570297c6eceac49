#pragma once

#include <functional>

#include "TidewellUI/Wording/MacCheckBundleRow.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// Whether things of the group can be chosen from the result: somebody has looked, and could read something.
bool isReadyToChoose(const MacCheckBundleRow& row);

/// One group in the result of a check: a box that chooses all of it, and the way to its page.
struct MacCheckResultBundleRow {
  MacCheckBundleRow row;
  TidewellCopy copy;
  /// Goes on, and nobody can look at what wasn't looked at yet.
  std::optional<std::string> lookObstacle = {};
  /// Came back with an undo: it lights up once.
  bool isBack = false;
  /// Takes the keyboard focus when it appears.
  bool wantsFocus = false;
  std::function<void()> onToggle;
  std::function<void()> onLook;
  std::function<void()> onOpen;

  View body(ViewContext& context) const;

 private:
  View checkbox() const;
  View words(ViewContext& context) const;
  View value() const;
};
