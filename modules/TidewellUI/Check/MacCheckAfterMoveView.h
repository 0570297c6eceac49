#pragma once

#include <functional>

#include "TidewellUI/Page/MacCleanColumn.h"
#include "TidewellUI/Session/DiskCapacitySnapshot.h"
#include "TidewellUI/Trash/MacTrashFollowUp.h"
#include "TidewellUI/Trash/MacTrashSizeState.h"

struct MacCheckAfterMoveFacts {
  /// What can be done about the things that were moved.
  enum class PurgeAvailability { checking, available, nothingToPurge, unreadable };

  MacTrashBatch::Shared batch;  ///< What the move took to the Trash.
  MacTrashFollowUp followUp = {};
  std::optional<DiskCapacitySnapshot> disk = {};
  std::optional<std::string> undoHint = {};
  MacTrashSizeState trash = {.kind = MacTrashSizeState::measured};  ///< With all that is in it.
  PurgeAvailability purgeAvailability = PurgeAvailability::checking;
  std::optional<std::string> purgeProgress = {};  ///< While things are being deleted.
  /// What there is to say about the last move, restore or wish to delete something.
  std::vector<std::string> news = {};
  // What goes on while nothing can be put back, deleted or checked
  std::optional<std::string> undoObstacle = {}, purgeObstacle = {}, checkObstacle = {};
};

struct MacCheckAfterMoveActions {
  std::function<void()> onUndo;
  std::function<void()> onPurge;
  std::function<void()> onStopPurge;
  std::function<void()> onDone;
  std::function<void()> onCheckAgain;
  std::function<void()> onOpenTrashInFinder;
  /// Only where the desktop has that page, and it would help.
  std::function<void()> onOpenFullDiskAccessSettings = {};
};

/// The page after a move. The things lie in the Trash: they can come back, be deleted for good, or stay.
struct MacCheckAfterMoveView {
  MacCheckAfterMoveFacts facts;
  MacCheckAfterMoveActions actions;
  TidewellCopy copy;

  MacCleanColumn column() const;

 private:
  MacTrashFollowUpStage now() const { return facts.followUp.stage(*facts.batch, facts.trash); }
  bool isPurging() const { return facts.purgeProgress.has_value(); }
  bool isBagged() const;
  /// As long as it isn't known that there is nothing to delete.
  bool offersPurge() const;

  /// By how much the free space has grown since they were deleted, whoever did it.
  std::optional<std::int64_t> freedBytes() const;

  MacCleanStage stage() const;
  MacCleanRingContent ring() const;
  MacCleanRingCentre centre() const;
  std::vector<std::string> statusLines() const;
  View buttons() const;
  View notes() const;
  View unreadableTrashNote() const;
};

/// What is read out as soon as things have been moved.
std::string movedToTrashAnnouncement(const MacTrashBatch& batch,
                                     const std::optional<DiskCapacitySnapshot>& disk,
                                     const TidewellCopy& copy);
