#pragma once

#include <functional>
#include <vector>

#include "CleanerCore/Model/CleanResult.h"
#include "CleanerCore/Model/CleaningMode.h"
#include "CleanerCore/Safety/CleanupScope.h"
#include "foundation/Task.h"

class HeldItem;
class SafePathPolicy;

/// Moves what a check has found to the Trash or deletes it. Emptying the Trash is the other way in which
/// files of the user go: `TrashedItemPurger`.
///
/// Before it touches an item it finds out anew, from the disk alone, whether the item may go and is still
/// what the scan saw. That very item is what it moves, whatever takes its name or turns up on the way to it
/// in the last moment. What it refuses stays as it is, and the rest goes on.
class CleaningService {
 public:
  /// Once `isCancellationRequested` has said so, it must go on to.
  explicit CleaningService(std::function<bool()> isCancellationRequested = Task::isCancelled)
      : isCancellationRequested_(std::move(isCancellationRequested)) {}

  /// Why an item has to stay though it may be cleaned up and hasn't changed.
  using ReasonToStay = std::function<std::optional<ItemReason>(const Path&)>;

  /// `scope` is that of the scan that found the candidates. A cancelled cleanup ends between two items; those
  /// that it didn't come to are in neither list. `reasonToStay` is asked of each item right before it goes.
  CleanResult clean(const std::vector<CleanupCandidate>& candidates, const CleanupScope& scope,
                    CleaningMode mode, const ReasonToStay& reasonToStay = {}) const;

 private:
  /// Takes hold of the item if it may be cleaned up now.
  std::expected<HeldItem, CleaningError> approve(const CleanupCandidate& candidate,
                                                 const SafePathPolicy& safePaths,
                                                 const CleanupEligibilityPolicy& eligibilityPolicy) const;

  std::function<bool()> isCancellationRequested_;
};
