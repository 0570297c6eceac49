#pragma once

#include <unordered_map>

#include "TidewellUI/Session/CleanupIgnoreStore.h"
#include "TidewellUI/Session/CleanupScan.h"
#include "TidewellUI/Session/ManualCleanupModel.h"
#include "TidewellUI/Session/SelectionSnapshot.h"

/// One cleanup from the scan to the undo, for all pages that show a piece of it: what was found, what of it
/// is chosen, and what went to the Trash and can still come back.
///
/// One thing goes on at a time. A new scan takes the place of a scan or a look at the apps' caches; while
/// files are moved or put back, nothing else begins. Others read the published members and change them
/// through the functions alone.
class CleanerViewModel : public ManualCleanupModel {
 public:
  CleanerViewModel(TidewellRuntimeDependencies runtime, Shared shared,
                   std::shared_ptr<CleanupIgnoreStore> ignoreStore, MacAutoCleanRunGuard runGuard);

  Published<StorageScanProgress> scanProgress{this};
  Published<MacAppCacheLookState> appCacheLookState{this};

  /// Without what the user has hidden; never null. It keeps its date when things are moved, hidden or put
  /// back. Whoever keeps it for a while keeps the pointer, which costs nothing.
  Published<std::shared_ptr<const ScanReport>> report{this};
  Published<std::set<std::string>> selectedIDs{this};  ///< Always of candidates in the report.
  Published<std::map<std::string, DeviceBackupDescription>> deviceBackupDescriptions{
      this};  ///< By candidate.
  Published<std::vector<IgnoredCleanupItem>> ignoredItems{this};

  bool isBusy() const override;
  void noteErrorWasSeen() override;
  /// The one in the report, until that changes; null when it's gone.
  const CleanupCandidate* candidate(const std::string& id) const;
  /// How many things the last scan found that the user has hidden.
  std::int64_t ignoredCandidateCount() const { return std::ssize(hiddenIDs_); }

  using ScanRequest = CleanupScanRequest;
  /// `didFind` is called with its end, unless somebody has stopped it.
  void startScan(ScanRequest request, std::function<void()> didFind = [] {});
  /// Adds the caches of other apps to the report. `didLook` is called once some of them could be read.
  void lookAtAppCaches(std::function<void()> didLook);
  /// A look ends like a scan.
  void cancel() override;
  /// Others change the disk, too: leaves out what has gone. What was moved since the last look, or came back,
  /// is looked through anew. `elsewhere` is what the other models have moved.
  void lookAgain(std::shared_ptr<const RestorableMoves> elsewhere);

  void setSelected(const std::string& id, bool isSelected);
  /// Chooses all of them, or none when all are chosen.
  void toggleSelection(const std::vector<std::string>& ids);
  /// Chooses those of a group that were chosen from the start, all if none was; or none when these are
  /// chosen.
  void toggleGroup(const std::vector<const CleanupCandidate*>& group);
  /// What is chosen among the things that a page shows.
  SelectionSnapshot selectionSnapshot(const std::vector<const CleanupCandidate*>& shown) const;

  /// Hides the candidate now and in later scans. `errorMessage` says when that can't be saved.
  void ignoreCandidate(const std::string& id, CleanupIgnoreDuration duration);
  /// What is shown again comes back with the next scan.
  bool showIgnoredItemAgain(const std::string& id);
  void showAllIgnoredItemsAgain();

  void clean(CleaningMode mode, const SelectionSnapshot& snapshot);
  /// Puts back what the last moves took away.
  void restore(MacTrashBatch::Items items);

 private:
  void forgetFindings() override;
  void apply(CleanupScanResult result);
  void apply(AppCacheLookResult result);
  /// The report without what the user has hidden.
  ScanReport visible(ScanReport found);
  void install(ScanReport installed);

  struct Done;
  GuardedCleanup guardedCleanup() const;
  void apply(Done done);

  void showIgnoreStoreError(const std::optional<Message>& before, const std::optional<Message>& now);

  const std::shared_ptr<CleanupIgnoreStore> ignoreStore_;

  std::unordered_map<std::string_view, const CleanupCandidate*> candidateByID_;  ///< They lie in the report.
  std::set<std::string> hiddenIDs_;  ///< Of what the last scan found.

  // What the report comes from
  std::optional<ScanRequest> request_;
  std::vector<ResolvedCustomScanFolder> customFolders_;
  CleanupScope scope_;
  std::vector<std::shared_ptr<const RestorableMoves>> seenMoves_;  ///< Of all models, at the last look.
  MacAppCacheLookState lookStateBefore_ = MacAppCacheLookState::notLooked;

  LatestWork scanning_;  ///< A look at the apps' caches as well: each ends the other.
  LatestWork lookingAgain_{TaskPriority::utility};
  Observation ignoreStoreErrors_;
};
