#pragma once

#include "CleanerCore/Model/RestoreResult.h"

/// How it ended.
enum class OutcomeKind {
  done,
  partial,    ///< The rest stayed where it was.
  nothing,    ///< All of it did.
  cancelled,  ///< Somebody stopped it, perhaps on the way.
  refused,    ///< It never began.
};

/// Why something never began.
enum class OutcomeRefusal {
  busy,         ///< Something else goes on that it can't go on beside.
  outdated,     ///< The user was asked about something that isn't so any more.
  nothingLeft,  ///< What was chosen isn't there any more.
  notEligible,  ///< It may not be cleaned up any more.
};

/// Something that stayed where it was.
struct LeftItem {
  std::string name = {};
  ItemReason reason = {};
  Path place = {};  ///< Where it lies, or was to go back to.

  bool operator==(const LeftItem&) const = default;
};

/// What came of work on the user's files, for pages to tell.
///
/// Models publish it, and pages put it into words whenever they are drawn: so it's always in the language of
/// the moment, and nobody finds out anything from words.
struct CleanupOutcome {
  OutcomeKind kind = {};
  std::optional<OutcomeRefusal> refusal = {};

  std::int64_t requestedCount = 0;  ///< Without what had gone already.
  std::int64_t doneCount = 0;
  std::int64_t doneBytes = 0;
  bool isDoneBytesLowerBound = false;

  // What stayed where it was: because it failed, or because a stop came first.
  std::int64_t leftCount = 0;
  std::optional<std::int64_t> leftBytes = 0;  ///< Unknown where a deletion has taken a part of something.
  std::int64_t failedCount = 0;
  std::vector<LeftItem> firstLeft = {};  ///< Of those that failed.
  /// What kept all the rest from being done, too.
  std::optional<ItemCause> stoppedBy = {};
  bool auditWriteFailed = false;  ///< Something was done, and the history has no record of it.

  static constexpr std::int64_t mostNamed = 3;

  bool operator==(const CleanupOutcome&) const = default;
};

/// Of moving things to the Trash.
struct MoveOutcome : CleanupOutcome {
  static MoveOutcome of(const CleanResult& result, const std::vector<CleanupCandidate>& requested);
  static MoveOutcome refused(OutcomeRefusal why) { return {{.kind = OutcomeKind::refused, .refusal = why}}; }
};

/// Of putting them back.
struct RestoreOutcome : CleanupOutcome {
  /// Of how many their programs had made a new one meanwhile; see `FailedRestoreItem::isRemade`. The old ones
  /// stay in the Trash, and don't count as left either.
  std::int64_t remadeCount = 0;

  static RestoreOutcome of(const RestoreResult& result, const std::vector<CleanedItem>& requested);
  /// Of both, as if they had been one.
  RestoreOutcome joined(const RestoreOutcome& other) const;
  bool operator==(const RestoreOutcome&) const = default;
};
