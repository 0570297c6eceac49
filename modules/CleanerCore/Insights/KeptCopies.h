#pragma once

#include <unordered_map>

#include "CleanerCore/Insights/MacStorageInsightReport.h"

/// Looks after the copies that are to stay, while duplicates of a report go. Each may go only as long as both
/// it and the copy that stays hold what the scan read in them, so the last one never goes as a duplicate.
class KeptCopies {
 public:
  /// What is known of a copy, good for as long as nothing happens to the file. Some programs change one and
  /// put its date back.
  struct Reading {
    Date changed;  ///< `FileStatus::changed` of when it was read.
    bool holdsSame = true;
  };
  /// By the copy's path. Kept from one cleanup to the next, it spares them to read a copy twice.
  using Readings = std::unordered_map<Path, Reading>;

  /// Both are to outlive this object.
  KeptCopies(const MacStorageInsightReport& report, Readings& readings);

  /// Why a duplicate can't go now. May have to read it, or the copy that stays; whatever it says when the
  /// task was cancelled meanwhile means nothing.
  std::optional<ItemReason> reasonToStay(const Path& duplicate);

 private:
  bool holdsSame(const FileInsight& copy, const DuplicateFileGroup& group);

  std::unordered_map<Path, std::pair<const FileInsight*, const DuplicateFileGroup*>> extras_;
  Readings& readings_;
};
