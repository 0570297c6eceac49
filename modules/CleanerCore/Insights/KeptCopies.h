#pragma once

#include <mutex>
#include <unordered_map>

#include "CleanerCore/Insights/MacStorageInsightReport.h"
#include "CleanerCore/Insights/SearchWatch.h"
#include "foundation/FileStatus.h"
#include "foundation/FileWatch.h"

/// What was read in copies after a scan, good for as long as nothing happens to them. Some programs change a
/// file and put its date back. Any thread may ask.
class CopyReadings {
 public:
  struct Reading {
    Date changed;  ///< `FileStatus::changed` of when the copy was read.
    bool holdsSame = true;
  };

  /// The latest one; the scan's own where there is none.
  Reading of(const FileInsight& copy) const;
  void note(const FileInsight& copy, Reading reading);

 private:
  mutable std::mutex mutex_;
  std::unordered_map<Path, Reading> readings_;
};

/// Looks after the copies that are to stay, while duplicates of a report go. Each may go only as long as both
/// it and the copy that stays hold what the scan read in them, so the last one never goes as a duplicate.
///
/// One is made for each cleanup.
class KeptCopies {
 public:
  /// Both are to outlive this object. `readings` spare the next cleanup to read a copy again. `onRead` hears
  /// of each copy that has to be read.
  KeptCopies(const MacStorageInsightReport& report, CopyReadings& readings,
             SearchWatch::PlaceHandler onRead = {});

  /// Why a file can't go now; nothing for one that is no duplicate. May have to read it, or the copy that
  /// stays; whatever it says when the task was cancelled meanwhile means nothing.
  std::optional<ItemReason> reasonToStay(const Path& file);

 private:
  /// Nothing when the copy isn't what the scan read.
  std::optional<FileStatus> statusOfSame(const FileInsight& copy, const DuplicateFileGroup& group);

  std::unordered_map<Path, std::pair<const FileInsight*, const DuplicateFileGroup*>> extras_;
  CopyReadings& readings_;
  const SearchWatch search_;
  FileWatch changes_;                 ///< To copies that stay, where no date tells.
  std::unordered_set<Path> watched_;  ///< Those that were read since.
};
