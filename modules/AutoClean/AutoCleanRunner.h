#pragma once

#include <functional>
#include <map>

#include "AgentSpaceNotice/Notice/NoticeStorage.h"
#include "AutoClean/AutoCleanStore.h"
#include "AutoClean/WorkspaceBuildOutputFinder.h"
#include "CleanerCore/History/CleanupAuditStore.h"
#include "CleanerCore/Trash/SpareRoom.h"
#include "foundation/SystemFolders.h"

/// What a check would find now.
struct AutoCleanPreview {
  std::map<AutoCleanTargetKind, std::int64_t> countByKind = {};
  std::map<AutoCleanTargetKind, std::int64_t> bytesByKind = {};
  AutoCleanSkipTally skipped = {};
  std::int64_t knownWorkingFolderCount = 0;

  bool operator==(const AutoCleanPreview&) const = default;
};

/// Cleans up once a day what agents and Xcode built and nobody needs any more, and empties it from the Trash
/// once people had a week to take it out. Does nothing until the user has agreed to it.
///
/// All of it waits for locks, for git and for the disk, so it belongs off the main thread. What it knows lies
/// in its store: a run may be cut off at any moment, and the next one goes on from there.
struct AutoCleanRunner {
  AutoCleanStore store;
  std::optional<NoticeStorage> noticeStorage;  ///< Tells where agents worked.
  CleanupAuditStore auditStore;
  WorkspaceBuildOutputFinder workspaceFinder = {};
  SystemFolders system = SystemFolders();

  /// Runs if the check is due and no other run is going on, and says what the run did. Once `shouldStop` says
  /// so, it ends after the item that it's at, and is due again at once.
  std::optional<AutoCleanRunSummary> runIfDue(const std::function<bool()>& shouldStop) const;

  /// What a run with these settings would find, turned on or not. Changes nothing, and ends early when its
  /// task is cancelled.
  AutoCleanPreview preview(const AutoCleanConfig& config) const;

  /// Brings the stored list of folders up to date. Fails for the same reasons as a run would.
  std::expected<void, AutoCleanStoreError> refreshWorkingFolders() const;
  /// Brings the ledger up to date with what the user took out of the Trash or emptied.
  void pruneLedger() const;
  /// Records what a run did that was cut off, unless one is going on.
  void settleLeftoverTalliesAtLaunch() const;

  /// What a run can still use on a disk that is full.
  SpareRoom spareRoom() const { return {auditStore.fileURL().parent()}; }

 private:
  friend class AutoCleanRun;

  std::optional<AutoCleanRunSummary> run(const AutoCleanConfig& config, Date now,
                                         const std::function<bool()>& shouldStop) const;
  /// The known folders and those that the notice tool remembers.
  std::vector<KnownWorkingFolder> mergedWorkingFolders(const std::vector<KnownWorkingFolder>& known) const;
  /// In the state's working folders.
  AutoCleanSearch search(const AutoCleanConfig& config, const AutoCleanState& state, Date staleBefore,
                         const std::function<bool()>& shouldStop) const;
  std::expected<void, AutoCleanStoreError> followUserInTrash() const;
};
