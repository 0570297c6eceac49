#pragma once

#include "TidewellUI/Dashboard/MacCleanerDashboardDependencies.h"
#include "TidewellUI/Dashboard/MacDashboardState.h"
#include "TidewellUI/Session/HomeAccessBookmarkStore.h"
#include "foundation/LatestWork.h"

/// Which page of the check is due. How far a scan is, its page reads from the session itself.
enum class MacCheckPhase { start, scanningCleanup, scanningInsights, result, afterMove };
/// What stands before the start page.
enum class MacCheckStartGate { startScreen, fullDiskAccessIntro };
/// What a check lacks to see everything.
enum class MacCheckAccessRequirement { none, homeFolder, fullDiskAccess };

/// Takes a storage check from the button to its result: the scan, the date of this check, the insight scan.
class MacCheckFlow : public std::enable_shared_from_this<MacCheckFlow> {
 public:
  MacCheckFlow(MacCleanerDashboardDependencies models, std::shared_ptr<MacDashboardState> state);

  MacCheckPhase checkPhase() const;
  MacCheckStartGate startGate() const;
  MacCheckAccessRequirement checkAccessRequirement() const;

  /// Does nothing while another check, a move, a restore or a purge goes on. Whoever begins it on the page of
  /// a group comes back there, if anything of the group was found again.
  void beginStorageCheck();

  // Its pieces, for pages that start one of them alone
  void startCleanupScan(std::function<void()> didFind = [] {});
  void startInsightScan();
  void startAppCacheLook();

  /// For when the next check will look elsewhere. What was moved can still be put back, and while things are
  /// on their way, nothing happens.
  void forgetResults();

  /// Asks for the folder and scans it. False when the user has chosen none that will do.
  bool grantHomeFolderAccess();
  /// Whether it was one that will do.
  bool chooseHomeFolder();
  void revokeHomeAccess();
  void refreshFullDiskAccessStatus();
  /// Where the desktop has a page for the access that programs have.
  void openPrivacySettings();
  /// The same as an offer; nothing where there is no such page, or this edition doesn't need it.
  std::function<void()> accessSettings();
  void refreshDiskSnapshot();

 private:
  void leavePageOfGoneGroup(const ScanReport& before);
  void beginSecondHalf();
  void scanInsights();

  /// What a scan may use; nothing when it can't begin, and then the models are back at their start.
  struct Access {
    std::optional<ResolvedHomeAccessBookmark> home;
  };
  std::optional<Access> accessForScan();

  MacCleanerDashboardDependencies models_;
  std::shared_ptr<MacDashboardState> state_;
  LatestWork readingDisk_{TaskPriority::utility};
  Observation looksAtMachine_;
};
