#pragma once

#include "AutoClean/AutoCleanRunner.h"
#include "foundation/LatestWork.h"
#include "foundation/Observable.h"

/// What the user is asked to agree to: these settings, and what they would clean up now.
struct MacAutoCleanEnableContent {
  Uuid id = {};
  AutoCleanPreview preview = {};
  AutoCleanConfig config = {};

  bool operator==(const MacAutoCleanEnableContent&) const = default;
};

/// How much of what the daily cleanup moved is in the Trash: what it will empty, and what it leaves to the
/// user.
struct MacAutoCleanTrashTally {
  std::int64_t willEmptyCount = 0, willEmptyBytes = 0;
  std::int64_t leftCount = 0, leftBytes = 0;

  static MacAutoCleanTrashTally of(const std::vector<TrashLedgerEntry>& ledger);
  bool operator==(const MacAutoCleanTrashTally&) const = default;
};

/// The settings of the daily cleanup, and what it did last.
///
/// A change is written first and then read back, so that what is shown is always what counts. Turning cleanup
/// on takes two steps: the user sees what it would do and agrees to that. Both questions belong to the page
/// that asked (`host`), so no other one shows them.
class MacAutoCleanSettingsModel : public Observable {
 public:
  explicit MacAutoCleanSettingsModel(AutoCleanRunner runner);
  const AutoCleanRunner& runner() const { return runner_; }

  Published<AutoCleanConfig> config{this};
  Published<AutoCleanState> state{this};
  Published<bool> isConfigUnreadable{this, false};
  Published<bool> isStateUnreadable{this, false};
  Published<bool> hasSaveFailure{this, false};
  Published<bool> isDiskFull{this, false};  ///< Nothing can be noted, so no check can begin.

  /// Called after each change that was saved.
  std::function<void()> onConfigChanged;

  /// Reads settings and state anew, and has the list of folders and the ledger brought up to date.
  void refresh();
  /// Nothing is cleaned, whatever the settings say, until somebody has seen to a file that can't be read.
  bool hasStopped() const { return *isConfigUnreadable || (config->isEnabled && *isStateUnreadable); }
  /// Later than now; nothing while cleanup is off or can't tell.
  std::optional<Date> nextCheckDate() const;
  /// Kinds that there can be on this computer. The others stay as they are set.
  static std::vector<AutoCleanTargetKind> offeredKinds();

  bool canEditSettings() const;
  bool canToggle() const;

  // Turning it on and off
  void beginEnable(const Uuid& host);
  bool isPreparingEnable() const { return preparing_.isRunning(); }
  /// What the host has to ask the user.
  std::optional<MacAutoCleanEnableContent> enableContent(const Uuid& host) const;
  void confirmEnable();
  void cancelEnable();
  void disable();

  // Single settings
  void setKind(AutoCleanTargetKind kind, bool isEnabled);
  void setStaleAfterDays(std::int64_t days);
  void setCheckTime(int hour, int minute);
  /// The user is asked before things are deleted right away.
  void setDisposal(AutoCleanDisposal disposal, const Uuid& host);
  bool isConfirmingDeleteImmediately(const Uuid& host) const { return *deleteImmediatelyHost_ == host; }
  void confirmDeleteImmediately();
  void cancelDeleteImmediately();
  /// One of those in `state`.
  void setFolder(const std::string& path, bool isExcluded);

  /// The page has gone, and its questions with it.
  void releaseConfirmations(const Uuid& host);

 private:
  void reload();
  void preparePreview(const AutoCleanConfig& previewed);
  void changeConfig(const std::function<void(AutoCleanConfig&)>& change);
  /// Shows what is stored, whether the last change got there or not.
  void finishChange(const std::expected<void, AutoCleanStoreError>& saved, std::string_view step);
  void failUnreadable(std::string_view step);

  const AutoCleanRunner runner_;
  Published<std::optional<MacAutoCleanEnableContent>> pendingEnable_{this};
  std::optional<Uuid> enableHost_;
  Published<std::optional<Uuid>> deleteImmediatelyHost_{this};
  LatestWork preparing_, housekeeping_{TaskPriority::utility};
};
