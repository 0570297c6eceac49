#pragma once

#include <map>
#include <set>
#include <vector>

#include "AutoClean/AutoCleanConfig.h"
#include "CleanerCore/Model/CleanupCandidate.h"
#include "CleanerCore/Model/ScanLocation.h"

/// Why a folder is left alone.
enum class AutoCleanSkipReason {
  notStaleYet,          ///< Somebody worked with it since the cut-off.
  readLately,           ///< Nothing has changed since then, but something has read files in it.
  containsDeliverable,  ///< It holds other files than what tools wrote.
  notIgnoredByGit,
  gitDidNotAnswer,
  couldNotMeasure,
  workingFolderNotAllowed,  ///< Nothing may be cleaned up there.
  excludedByUser,
};
constexpr auto enumNames(AutoCleanSkipReason) {
  return caseNames("notStaleYet", "readLately", "containsDeliverable", "notIgnoredByGit", "gitDidNotAnswer",
                   "couldNotMeasure", "workingFolderNotAllowed", "excludedByUser");
}

/// How often each reason occurred; reasons that never did are missing.
using AutoCleanSkipTally = std::map<AutoCleanSkipReason, std::int64_t>;

/// How many were left alone for one of these reasons.
std::int64_t countOf(const AutoCleanSkipTally& tally, const std::set<AutoCleanSkipReason>& reasons);
/// How many were left alone for another reason than being in use.
std::int64_t countExceptInUse(const AutoCleanSkipTally& tally);

/// A folder that automatic cleanup would clean up.
struct AutoCleanTarget {
  AutoCleanTargetKind kind = {};
  CleanupCandidate candidate = {};
  ScanLocation location = {};
  std::optional<Date> contentModified = {};  ///< The latest modification of its files.

  /// The folder around targets of a kind, with the rules by which the cleaning service handles them.
  static ScanLocation locationFor(AutoCleanTargetKind kind, const Path& root);

  /// The target that `folder` makes, which lies in `location`: when nobody but tools wrote in it, nothing has
  /// happened there since the cut-off, and every bit of it could be read. It is as old as the last time when
  /// anything in it was changed or came there, or a file in it was read.
  static std::expected<AutoCleanTarget, AutoCleanSkipReason> of(const Path& folder, AutoCleanTargetKind kind,
                                                                const ScanLocation& location,
                                                                Date staleBefore);

  bool operator==(const AutoCleanTarget&) const = default;
};

/// What a search found.
struct AutoCleanSearch {
  std::vector<AutoCleanTarget> targets = {};
  AutoCleanSkipTally skipped = {};

  void record(std::expected<AutoCleanTarget, AutoCleanSkipReason> measured);
  /// Does nothing unless `count` is positive.
  void addSkips(AutoCleanSkipReason reason, std::int64_t count);
  /// Adds what another search found.
  void append(AutoCleanSearch other);

  bool operator==(const AutoCleanSearch&) const = default;
};
