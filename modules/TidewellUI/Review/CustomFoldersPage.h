#pragma once

#include "TidewellUI/Check/MacCheckBundleDetailView.h"

/// What a check found in the folders that the user has added to it, to be looked at one by one.
struct CustomFoldersPage {
  std::shared_ptr<const ScanReport> report;
  std::set<std::string> selectedIDs = {};
  MacCheckBundleDetailActions actions;
  TidewellCopy copy;
  /// Goes on, and nothing can be moved meanwhile.
  std::optional<std::string> obstacle = {};
  /// What came of the last move.
  View status = {};

  View body(ViewContext& context) const;

 private:
  View list(const MacCheckCandidates& candidates) const;
};
