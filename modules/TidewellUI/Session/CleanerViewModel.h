#pragma once

#include <unordered_map>

#include "TidewellUI/Quitting/MacAutoCleanRunGuard.h"
#include "TidewellUI/Session/CleanupIgnoreStore.h"
#include "TidewellUI/Session/CleanupScan.h"
#include "TidewellUI/Session/GuardedCleanup.h"
#include "foundation/LatestWork.h"

/// One cleanup from the scan to the undo, for all pages that show a piece of it: what was found, what of it
/// is chosen, and what went to the Trash and can still come back.
///
/// One thing goes on at a time. A new scan takes the place of a scan or a look at the apps' caches; while
/// files are moved or put back, nothing else begins. Others read the published members and change them
/// through the functions alone.
class CleanerViewModel : public Observable, public std::enable_shared_from_this<CleanerViewModel> {
 public:
  enum class Phase { idle, scanning, ready, cleaning, restoring, finished };

  CleanerViewModel(TidewellRuntimeDependencies runtime, CleanupAuditStore auditStore,
                   std::shared_ptr<CleanupIgnoreStore> ignoreStore,
                   std::optional<ManualTrashLedgerRecorder> trashLedger, MacAutoCleanRunGuard runGuard);
  ~CleanerViewModel();

  Published<Phase> phase{this, Phase::idle};
  Published<StorageScanProgress> scanProgress{this};
  Published<bool> lastScanWasCancelled{this};
  Published<MacAppCacheLookState> appCacheLookState{this};

  /// Without what the user has hidden; never null. It keeps its date when things are moved, hidden or put
  /// back. Whoever keeps it for a while keeps the pointer, which costs nothing.
  Published<std::shared_ptr<const ScanReport>> report{this};
  Published<std::set<std::string>> selectedIDs{this};  ///< Always of candidates in the report.
  Published<std::map<std::string, DeviceBackupDescription>> deviceBackupDescriptions{
      this};  ///< By candidate.
  Published<std::vector<IgnoredCleanupItem>> ignoredItems{this};

  /// With what earlier moves left to put back, first.
  Published<std::optional<CleanResult>> lastCleanResult{this};
  Published<std::optional<RestoreResult>> lastRestoreResult{this};
  Published<std::vector<CleanupAuditEntry>> auditEntries{this};  ///< The newest 100.
  Published<bool> isAuditLogLoaded{this};
  Published<bool> lastAuditWriteFailed{this};
  /// Whether this model or that of the insights did something last: the larger number.
  Published<std::uint64_t> manualRecordNoticeOrder{this};
  Published<std::optional<std::string>> noticeMessage{this}, errorMessage{this};

  bool isBusy() const;
  /// The one in the report, until that changes; null when it's gone.
  const CleanupCandidate* candidate(const std::string& id) const;
  /// How many things the last scan found that the user has hidden.
  std::int64_t ignoredCandidateCount() const { return std::ssize(hiddenIDs_); }

  using ScanRequest = CleanupScanRequest;
  void startScan(ScanRequest request);
  /// Adds the caches of other apps to the report. `didLook` is called once some of them could be read.
  void lookAtAppCaches(std::function<void()> didLook);
  /// A scan or look ends at once and leaves what was there. A move or restore ends after the item in hand,
  /// and says what it did.
  void cancel();

  /// What was chosen when the user was asked. `clean` refuses it once another scan has taken its place.
  struct SelectionSnapshot {
    std::set<std::string> ids = {};
    std::int64_t bytes = 0;
    Date reportScannedAt = {};

    bool operator==(const SelectionSnapshot&) const = default;
  };
  void setSelected(const std::string& id, bool isSelected);
  MacCheckRowSelection selectionState(const std::vector<std::string>& ids) const;
  /// Chooses all of them, or none when all are chosen.
  void toggleSelection(const std::vector<std::string>& ids);
  /// What is chosen among the things that a page shows.
  SelectionSnapshot selectionSnapshot(const std::set<std::string>& shownIDs) const;
  std::vector<CleanupCandidate> selectedCandidates(const SelectionSnapshot& snapshot) const;

  /// Hides the candidate now and in later scans. `errorMessage` says when that can't be saved.
  void ignoreCandidate(const std::string& id, CleanupIgnoreDuration duration);
  /// What is shown again comes back with the next scan.
  bool showIgnoredItemAgain(const std::string& id);
  void showAllIgnoredItemsAgain();

  /// What to say in the user's language; an empty text says nothing.
  struct Notices {
    std::string failure, cancel, busy = {}, empty = {}, stale = {};
  };
  void clean(CleaningMode mode, const SelectionSnapshot& snapshot, Notices notices);
  /// Puts back what the last moves took away.
  void restore(const std::set<std::string>& ids, Notices notices);

  /// Reads the history anew; others write it, too.
  void loadAuditLog();
  /// Forgets the report and all that followed from it, but not the history.
  void reset();
  /// The same, but what was moved can still be put back.
  void resetKeepingLastResults();

  /// Protects moves and restores from the program's end. It is handed in, since its switch belongs to the
  /// desktop.
  const MacAutoCleanRunGuard runGuard;

 private:
  void begin(Phase begun);
  void apply(CleanupScanResult result);
  void apply(AppCacheLookResult result);
  /// The report without what the user has hidden.
  ScanReport visible(ScanReport found);
  void install(ScanReport installed);

  /// For the run of a move or restore.
  GuardedCleanup guardedCleanup() const;
  /// Runs `work` within the guard. Its record always counts; its result is only handed to `apply` when
  /// nothing has taken its place.
  template <class Outcome, class Apply>
  static Task run(std::weak_ptr<CleanerViewModel> session, MacAutoCleanRunGuard guard, std::int64_t number,
                  std::function<Outcome()> work, Apply apply);
  void apply(const ManualTrashAuditWrite& record);
  void apply(CleanResult result, const CleanupScope& scope, const Notices& notices);
  void apply(RestoreResult result, const Notices& notices);
  template <class Result>
  void end(const Result& result, bool didAnything, const Notices& notices);

  void showIgnoreStoreError(const std::optional<std::string>& before, const std::optional<std::string>& now);

  const TidewellRuntimeDependencies runtime_;
  const CleanupAuditStore auditStore_;
  const std::shared_ptr<CleanupIgnoreStore> ignoreStore_;
  const std::optional<ManualTrashLedgerRecorder> trashLedger_;

  std::unordered_map<std::string_view, const CleanupCandidate*> candidateByID_;  ///< They lie in the report.
  std::set<std::string> hiddenIDs_;  ///< Of what the last scan found.

  // What the report comes from
  std::optional<ScanRequest> request_;
  std::vector<ResolvedCustomScanFolder> customFolders_;
  CleanupScope scope_;
  std::optional<CleanupScope> restoreScope_;  ///< Of what can still be put back.
  MacAppCacheLookState lookStateBefore_ = MacAppCacheLookState::notLooked;

  LatestWork scanning_;  ///< A look at the apps' caches as well: each ends the other.
  LatestWork loadingAuditLog_;
  Task run_;                    ///< A move or a restore.
  std::int64_t runNumber_ = 0;  ///< Of the run whose result counts.
  Observation ignoreStoreErrors_;
};
