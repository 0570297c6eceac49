#pragma once

#include <functional>

#include "TidewellUI/Page/MacCleanColumn.h"
#include "TidewellUI/Session/DiskCapacitySnapshot.h"
#include "foundation/Date.h"

struct MacCheckStartFacts {
  std::optional<DiskCapacitySnapshot> disk = {};
  std::optional<Date> lastCheckDate = {};
  /// How the use of the disk changed since.
  std::optional<std::string> trendLine = {};
  bool didLastCheckStop = false;
  std::optional<std::string> notice = {};
  /// What coding agents left, if anybody looks for that.
  std::optional<std::string> agentLine = {};
  /// Goes on, and no check can begin meanwhile.
  std::optional<std::string> obstacle = {};
};

struct MacCheckStartActions {
  std::function<void()> onStart;
  std::function<void()> onOpenAgents;
};

/// The page before a check.
///
/// All pages of a check are one column that is filled anew. Shown at the same place, it lets the animals stay
/// where they are, the value count on and the bar grow from one page to the next.
struct MacCheckStartView {
  MacCheckStartFacts facts;
  MacCheckStartActions actions;
  TidewellCopy copy;

  MacCleanColumn column() const;

 private:
  View notes() const;
};
