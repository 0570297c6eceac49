#include "TidewellUI/Trash/MacTrashFollowUp.h"

#include <algorithm>
#include <unordered_set>

#include "CleanerCore/Trash/TrashPresence.h"
#include "foundation/FileStatus.h"

namespace {

/// Whether the very thing is where it came from, changed or not.
bool isBack(const CleanedItem& item) {
  const auto found = FileResourceIdentity::of(item.candidate.url);
  return found && found->systemFileNumber == item.restoreSourceIdentity->systemFileNumber
         && found->systemNumber == item.restoreSourceIdentity->systemNumber;
}

}  // namespace

MacTrashBatchLook MacTrashBatchLook::at(std::shared_ptr<const MacTrashBatch> batch) {
  TrashPresence presence;
  const auto hasGone = [&](const CleanedItem& item) {
    return item.isRestoreAuthorized()
           && presence.of(*item.destinationURL, *item.restoreSourceIdentity) == TrashItemPresence::gone;
  };

  MacTrashBatchLook look = {.before = batch, .inTrash = batch};
  std::vector<CleanedItem> left;
  for (const CleanedItem& item : batch->items) {
    if (hasGone(item)) {
      look.backCount += isBack(item);
    } else {
      look.blockedCount += item.isRestoreAuthorized() && itemExists(item.candidate.url);
      left.push_back(item);
    }
  }
  if (left.size() < batch->items.size()) look.inTrash = MacTrashBatch::of(std::move(left));
  return look;
}

std::optional<MacTrashFollowUp> MacTrashFollowUp::of(std::shared_ptr<const MacTrashBatch> moved) {
  if (moved->items.empty()) return std::nullopt;
  const std::int64_t count = std::ssize(moved->items);
  return MacTrashFollowUp{.id = Uuid::random(), .batch = std::move(moved), .movedCount = count};
}

MacTrashFollowUpStage MacTrashFollowUp::stage() const {
  if (purgeOutcome) return *purgeOutcome;
  if (batch->items.empty()) return MacTrashEmptied{backCount, movedCount - backCount};
  return MacTrashBagged();
}

void MacTrashFollowUp::update(const MacTrashBatchLook& look) {
  if (look.before != batch) return;
  batch = look.inTrash;
  backCount += look.backCount;
  blockedCount = look.blockedCount;
  usedBytesNow = look.usedBytes;
}

void MacTrashFollowUp::noteRestored(const std::vector<CleanedItem>& restored) {
  std::unordered_set<Path> places;
  for (const CleanedItem& item : restored) places.insert(*item.destinationURL);
  std::vector<CleanedItem> left;
  std::ranges::copy_if(batch->items, std::back_inserter(left),
                       [&](const CleanedItem& item) { return !places.contains(*item.destinationURL); });
  if (left.size() == batch->items.size()) return;
  backCount += std::ssize(batch->items) - std::ssize(left);
  batch = MacTrashBatch::of(std::move(left));
  blockedCount = std::min(blockedCount, batch->restorableCount);
}

void MacTrashFollowUp::notePurgeStarted(const Uuid& requestID) {
  if (!purgeOutcome) purgeRequestID = requestID;
}

void MacTrashFollowUp::notePurgeFinished(const MacTrashPurgeOutcome& outcome) {
  if (!purgeOutcome && purgeRequestID == outcome.requestID) purgeOutcome = outcome;
}
