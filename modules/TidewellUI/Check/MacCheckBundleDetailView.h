#pragma once

#include "TidewellUI/Check/MacCheckBundleCandidateRow.h"
#include "TidewellUI/Check/MacCheckBundleEmptyState.h"

struct MacCheckBundleDetailFacts {
  std::string title;
  std::string summary;
  std::optional<std::string> footnote = {};  ///< Below the rows.
  MacCheckBundleCandidateLines lines = {};
  MacCheckBundleEmptyState emptyState = {};  ///< Why there are no lines, if there are none.
  std::optional<std::string> totalText = {};
  MacCheckChoice choice = {};
  /// Goes on, and nothing can be moved meanwhile.
  std::optional<std::string> obstacle = {};

  static MacCheckBundleDetailFacts of(const std::shared_ptr<const MacCheckFindings>& findings,
                                      MacCheckBundle bundle, const std::set<std::string>& selection,
                                      const TidewellCopy& copy);
  /// `descriptions` has what is known of the devices, by candidate.
  static MacCheckBundleDetailFacts of(const ScanReport& report, MacDeviceFileKind kind,
                                      const std::map<std::string, DeviceBackupDescription>& descriptions,
                                      const std::set<std::string>& selection, const TidewellCopy& copy);
};

struct MacCheckBundleDetailActions {
  std::function<void()> onBack;
  std::function<void()> onToggleAll;
  std::function<void()> onMove;
  MacCheckCandidateActions candidate;
};

/// The page of one group: its candidates, to be chosen one by one.
struct MacCheckBundleDetailView {
  MacCheckBundleDetailFacts facts;
  MacCheckBundleDetailActions actions;
  TidewellCopy copy;
  /// What came of the last move.
  View status = {};

  View body(ViewContext& context) const;

 private:
  View totals(ViewContext& context) const;
  View list(ViewContext& context) const;
};
