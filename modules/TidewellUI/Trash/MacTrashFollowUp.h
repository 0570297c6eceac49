#pragma once

#include <variant>

#include "CleanerCore/Model/CleanResult.h"
#include "TidewellUI/Trash/MacTrashPurgeOutcome.h"

/// Whether the things of a move still lie in the Trash.
enum class MacTrashBatchPresence {
  inTrash,    ///< One of them at least.
  leftTrash,  ///< None of them, while the Trash itself is there.
  unknown,
};
constexpr auto enumNames(MacTrashBatchPresence) {
  return caseNames("inTrash", "leftTrash", "unknown");
}

/// They are in the Trash, as far as anybody knows, and still take their space.
struct MacTrashBagged {
  bool operator==(const MacTrashBagged&) const = default;
};
/// Somebody emptied the Trash.
struct MacTrashEmptied {
  std::int64_t usedBytesBefore = 0;
  std::int64_t usedBytesAfter = 0;
  bool operator==(const MacTrashEmptied&) const = default;
};
/// What became of a move; with an outcome, its things were deleted by this app.
using MacTrashFollowUpStage = std::variant<MacTrashBagged, MacTrashEmptied, MacTrashPurgeOutcome>;

/// Follows what one move put into the Trash until it is gone from there.
///
/// It looks at nothing by itself. Whoever keeps it tells it what was read meanwhile, and for which follow-up
/// that was: news for an earlier one change nothing.
struct MacTrashFollowUp {
  Uuid id = {};
  std::vector<CleanedItem> batch = {};
  std::optional<std::int64_t> usedBytesAtMove = {};  ///< On the whole disk.
  std::optional<std::int64_t> usedBytesNow = {};
  MacTrashBatchPresence batchPresence = MacTrashBatchPresence::unknown;
  std::optional<MacTrashEmptied> emptied = {};  ///< Stays, whatever the disk holds later.
  std::optional<Uuid> purgeRequestID = {};
  std::optional<MacTrashPurgeOutcome> purgeOutcome = {};

  /// Nothing unless all that was to be moved lies in the Trash now. What is among `movedBefore` belongs to an
  /// earlier move.
  static std::optional<MacTrashFollowUp> of(const CleanResult& result,
                                            const std::vector<CleanedItem>& movedBefore);

  MacTrashFollowUpStage stage() const;
  std::int64_t movedBytes() const { return saturatingTotal(batch, &CleanedItem::sizeBytes); }
  bool isMovedBytesLowerBound() const;

  /// The first figure counts.
  void noteUsedBytesAtMove(std::int64_t usedBytes, const Uuid& followUpID);
  void update(std::optional<std::int64_t> usedBytes, MacTrashBatchPresence presence, const Uuid& followUpID);
  void notePurgeStarted(const Uuid& requestID, const Uuid& followUpID);
  /// An outcome that belongs to another request is no news.
  void notePurgeFinished(const MacTrashPurgeOutcome& outcome, const Uuid& followUpID);

  /// Those of the batch that the result still has. Names in the Trash are used again, so a later item with
  /// the name of an earlier one isn't taken for it.
  std::vector<CleanedItem> batchItems(const std::optional<CleanResult>& result) const;

  bool operator==(const MacTrashFollowUp&) const = default;
};
