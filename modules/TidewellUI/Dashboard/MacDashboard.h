#pragma once

#include "CleanerCore/History/CleanupAuditChainReport.h"
#include "TidewellUI/Check/MacCheckLeftOut.h"
#include "TidewellUI/Dashboard/MacFileReveals.h"
#include "TidewellUI/Dashboard/MacFreshFindings.h"
#include "TidewellUI/Dashboard/MacInsightMoves.h"
#include "TidewellUI/Dashboard/MacOnboardingCovers.h"
#include "TidewellUI/Dashboard/MacRecordsExports.h"
#include "TidewellUI/Dashboard/MacSpokenNews.h"
#include "TidewellUI/Dashboard/MacTrashMoves.h"
#include "TidewellUI/Dashboard/MacTrashPurges.h"
#include "TidewellUI/Dashboard/Remembered.h"

class MacCheckFindings;
struct MacCheckHistory;

/// What the pages of the dashboard are wired to: the models, what the window remembers, and the units that
/// change both. It goes on while the window is hidden.
struct MacDashboard {
  explicit MacDashboard(MacCleanerDashboardDependencies dependencies);

  /// Goes there. Its cover comes at once, so that nobody sees the section before it.
  void open(MacDashboardSection section);
  /// From a page of details to the Clean page.
  std::function<void()> wayBack() const;
  void openSettings(MacSettingsCategory category);

  // Worked out once for each change of what they come from

  /// The result of the check as it stands, sorted.
  std::shared_ptr<const MacCheckFindings> findings();
  /// What people would miss in it.
  const MacCheckLeftOut& leftOut();
  /// What either half of the last check left alone, each place once.
  std::shared_ptr<const std::vector<SkippedItem>> skippedItems();
  /// How many of them it had no access to.
  std::int64_t permissionSkipCount();
  /// What the links of the history say.
  const CleanupAuditChainReport& historyChain();

  /// Forgets these. For the time without a window: nobody would ask, and they hold all that was found.
  void forgetFindings() {
    findings_ = {};
    leftOut_ = {};
    skippedItems_ = {};
    permissionSkipCount_ = {};
  }

  /// The last check of this disk, as far as there was one.
  MacCheckHistory lastCheck() const;
  /// When the user last had the disk checked, or moved or restored something. What the program does by itself
  /// doesn't count.
  std::optional<Date> lastActivityDate();

  const MacCleanerDashboardDependencies models;
  const std::shared_ptr<MacDashboardState> state;
  const std::shared_ptr<MacCheckFlow> checkFlow;
  MacTrashMoves moves;
  MacInsightMoves insightMoves;
  MacTrashPurges purges;
  MacFreshFindings freshFindings;
  MacFileReveals reveals;
  MacRecordsExports exports;
  MacSpokenNews news;
  MacOnboardingCovers covers;

 private:
  Observation openedSection_, openedPage_, launchRequests_;

  using CleanupReport = std::shared_ptr<const ScanReport>;
  using InsightReport = std::shared_ptr<const MacStorageInsightReport>;
  Remembered<std::shared_ptr<const MacCheckFindings>, CleanupReport, InsightReport, MacAppCacheLookState>
      findings_;
  Remembered<MacCheckLeftOut, CleanupReport, InsightReport, std::vector<CustomScanFolder>> leftOut_;
  using SkippedItems = std::shared_ptr<const std::vector<SkippedItem>>;
  Remembered<SkippedItems, CleanupReport, InsightReport> skippedItems_;
  Remembered<std::int64_t, SkippedItems> permissionSkipCount_;
  Remembered<CleanupAuditChainReport, std::vector<CleanupAuditEntry>> historyChain_;
};
