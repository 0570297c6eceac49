#pragma once

#include "TidewellUI/Check/MacCheckBundleDetailView.h"

/// What a check found in the folders that the user has added to it, to be looked at one by one.
struct CustomFoldersPage {
  std::shared_ptr<const ScanReport> report;
  std::set<std::string> selectedIDs = {};
  MacCheckBundleDetailActions actions;
  TidewellCopy copy;
  /// Nothing goes on that stands in the way of choosing, and of moving.
  bool isSelectionEnabled = true;
  bool isMoveEnabled = true;
  /// What came of the last move, below the rows.
  View status = {};

  View body(ViewContext& context) const;

 private:
  View list(const MacCheckCandidates& candidates) const;
};
