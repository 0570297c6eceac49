#include "TidewellUI/Check/MacCheckAfterMoveView.h"

#include <algorithm>

#include "TidewellUI/Check/MacCheckFreeSpace.h"
#include "TidewellUI/Design/TidewellButtonStyle.h"
#include "TidewellUI/Page/MacCleanCard.h"
#include "TidewellUI/Page/OffBecause.h"
#include "TidewellUI/Trash/MacTrashResultLines.h"
#include "TidewellUI/Trash/MacTrashTexts.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "views/Views.h"

using enum MacCheckAfterMoveFacts::PurgeAvailability;

namespace {

using Lines = std::vector<std::string>;

bool didAllThatWasAsked(const MacTrashPurgeOutcome& outcome) {
  return outcome.deletedCount > 0 && outcome.deletedCount == outcome.requestedCount && !outcome.wasStopped
         && !outcome.auditWriteFailed;
}

std::string baggedText(const std::optional<DiskCapacitySnapshot>& disk, const TidewellCopy& copy) {
  if (!disk || disk->totalBytes <= 0) return spaceFreesUpText(copy);
  return freeSpaceStillText(formattedByteCount(disk->freeBytes, copy), copy);
}

/// What deleting did, in the one thing that matters most: by how much the free space has grown, if it has.
Lines purgedLines(const MacTrashPurgeOutcome& outcome, std::optional<std::int64_t> freedBytes,
                  const TidewellCopy& copy) {
  if (freedBytes)
    return {freeSpaceGrewText(formattedByteCount(*freedBytes, copy), copy),
            copy.text("다른 앱이 쓰거나 지운 것도 이 숫자에 섞여 있을 수 있어요.",
                      "This number can include changes other apps made to the disk in the meantime.")};
  const auto lines = MacTrashResultLines::of(outcome, copy);
  if (lines.deleted && lines.spaceLimit) return {*lines.deleted, *lines.spaceLimit};
  for (const auto& line :
       {lines.deleted, lines.stopped, lines.failed, lines.movedDuringRemoval, lines.leftAlone})
    if (line) return {*line};
  return {};
}

/// All the rest that there is to say about it.
Lines purgeDetails(const MacTrashPurgeOutcome& outcome, std::optional<std::int64_t> freedBytes,
                   const Lines& said, const TidewellCopy& copy) {
  auto lines = MacTrashResultLines::of(outcome, copy);
  lines.freeSpace.reset();
  const auto size = [&](std::int64_t bytes) { return formattedByteCount(bytes, copy); };
  const std::int64_t then = std::max(outcome.deletedBytes, outcome.freedBytes().value_or(0));
  if (freedBytes > then && size(*freedBytes) != size(then)) lines.deleted.reset();  // More has gone since.
  if (!lines.deleted) lines.spaceLimit.reset();
  Lines details = lines.lines();
  std::erase_if(details,
                [&](const std::string& line) { return std::ranges::find(said, line) != said.end(); });
  return details;
}

View action(const std::string& title, std::function<void()> run) {
  return button(title, std::move(run)) | buttonStyle(TidewellButtonStyle{TidewellButtonKind::quiet})
         | alignedByWords();
}

std::string movedSizeText(const MacTrashBatch& batch, const TidewellCopy& copy) {
  return boundedSize(batch.bytes, boundOfSize(batch.isBytesLowerBound), copy);
}

/// None of it is in the Trash any more, though other things may be.
std::string emptiedText(const MacTrashEmptied& emptied, const MacTrashSizeState& trash,
                        const TidewellCopy& copy) {
  if (emptied.backCount == 0 && trash.itemCount == 0) return copy.text("휴지통을 비웠어요", "Trash emptied");
  if (emptied.backCount > 0 && emptied.deletedCount == 0)
    return copy.text("모두 제자리로 돌아왔어요", "Everything is back where it was");
  return copy.text("옮긴 것이 이제 휴지통에 없어요", "None of it is in the Trash anymore");
}

std::string movedToTrashText(const TidewellCopy& copy) {
  return copy.text("휴지통으로 옮겼어요", "Moved to Trash");
}

}  // namespace

MacCleanColumn MacCheckAfterMoveView::column() const {
  const Lines status = statusLines();
  MacCleanCard card = {.ring = ring(),
                       .centre = centre(),
                       .primaryPurpose = "after the move",
                       .actions = buttons(),
                       .notes = notes()};
  if (!status.empty()) card.statusLine = fmt::to_string(fmt::join(status, "\n"));

  if (!isBagged()) {
    card.primaryTitle = copy.text("다시 점검하기", "Check again");
    card.onPrimary = actions.onCheckAgain;
    card.primaryObstacle = facts.checkObstacle;
  } else if (offersPurge()) {
    card.primaryTitle = copy.text("휴지통에서 지우기", "Delete from Trash");
    card.onPrimary = actions.onPurge;
    card.isPrimaryEnabled = facts.purgeAvailability == available && !isPurging();
    card.primaryObstacle = facts.purgeObstacle;
  } else {
    card.primaryTitle = copy.okTitle();
    card.onPrimary = actions.onDone;
    card.primaryObstacle = facts.checkObstacle;
  }
  return {.stage = stage(), .card = std::move(card), .copy = copy};
}

bool MacCheckAfterMoveView::isBagged() const {
  return std::holds_alternative<MacTrashBagged>(now());
}

bool MacCheckAfterMoveView::offersPurge() const {
  return isPurging() || facts.purgeAvailability == checking || facts.purgeAvailability == available;
}

MacCleanStage MacCheckAfterMoveView::stage() const {
  const MacTrashFollowUpStage stage = now();
  if (const auto* emptied = std::get_if<MacTrashEmptied>(&stage))
    return emptied->backCount == 0 ? MacCleanStage::afterEmptied : MacCleanStage::quiet;
  if (!facts.news.empty()) return MacCleanStage::quiet;
  if (const auto* outcome = std::get_if<MacTrashPurgeOutcome>(&stage)) {
    if (!didAllThatWasAsked(*outcome) || facts.trash.kind != MacTrashSizeState::measured)
      return MacCleanStage::quiet;
    return facts.trash.itemCount > 0 ? MacCleanStage::moreInTrash : MacCleanStage::afterDelete;
  }
  return offersPurge() && !isPurging() ? MacCleanStage::afterMove : MacCleanStage::quiet;
}

std::optional<std::int64_t> MacCheckAfterMoveView::freedBytes() const {
  const auto& outcome = facts.followUp.purgeOutcome;
  const auto freed = outcome.and_then(&MacTrashPurgeOutcome::freedBytes);
  if (!freed || !facts.disk) return freed;
  const std::int64_t untilNow = facts.disk->freeBytes - *outcome->freeBytesBefore;
  return untilNow > 0 ? std::optional(untilNow) : std::nullopt;
}

MacCleanRingContent MacCheckAfterMoveView::ring() const {
  if (isBagged()) return MacCleanRingPlaceholder::trashPlaceholder;
  MacCleanRingUsage usage = diskUsage(facts.disk);
  const auto freed = freedBytes();
  if (usage.used && freed) usage.freed = shareOf(*freed, facts.disk->totalBytes);
  return usage;
}

MacCleanRingCentre MacCheckAfterMoveView::centre() const {
  if (!isBagged()) return freeSpaceCentre(facts.disk, copy);
  const std::string size = movedSizeText(*facts.batch, copy), caption = movedToTrashText(copy);
  return {.value = size,
          .emphasis = formattedByteCount(facts.batch->bytes, copy),
          .bottom = caption,
          .accessibilityLabel = joinedCheckLine({}, size, {caption}, copy)};
}

Lines MacCheckAfterMoveView::statusLines() const {
  const MacTrashFollowUpStage stage = now();
  if (const auto* emptied = std::get_if<MacTrashEmptied>(&stage))
    return {emptiedText(*emptied, facts.trash, copy)};
  if (const auto* outcome = std::get_if<MacTrashPurgeOutcome>(&stage))
    return purgedLines(*outcome, freedBytes(), copy);
  return {baggedText(facts.disk, copy)};
}

View MacCheckAfterMoveView::buttons() const {
  // The main button deletes, and the focus comes to such a one only with people.
  const View toStart = action(copy.text("처음으로", "Back to start"), actions.onDone)
                       | offBecause(facts.checkObstacle) | inheritsFocus();

  View first;
  if (isPurging()) {
    first = action(copy.text("멈추기", "Stop"), actions.onStopPurge) | id("stop");
  } else if (facts.batch->restorableCount > 0) {
    first = button(copy.text("되돌리기", "Undo"), actions.onUndo)
            | buttonStyle(TidewellButtonStyle{TidewellButtonKind::bordered}) | offBecause(facts.undoObstacle)
            | tooltip(facts.undoHint.value_or(""));
  }
  if (!isBagged()) return group(first, toStart);
  // Where the main button says "OK", it already leads to the start.
  return group(first | inheritsFocus(), action(openTrashTitle(copy), actions.onOpenTrashInFinder),
               when(offersPurge(), [&] { return toStart; }));
}

View MacCheckAfterMoveView::notes() const {
  const MacTrashFollowUpStage stage = now();
  Lines lines;
  if (const auto* outcome = std::get_if<MacTrashPurgeOutcome>(&stage)) {
    lines = purgeDetails(*outcome, freedBytes(), statusLines(), copy);
  } else if (const std::int64_t left = facts.batch->movedCount - std::ssize(facts.batch->items);
             isBagged() && left > 0 && facts.news.empty()) {
    lines = {copy.text("{1}개 가운데 {0}개는 이제 휴지통에 없어요", "No longer in the Trash: {} of {}", left,
                       facts.batch->movedCount)};
  } else if (const auto used = facts.disk.and_then(&DiskCapacitySnapshot::usedBytes);
             !isBagged() && used && *used < facts.followUp.usedBytesAtMove) {
    const auto size = [&](std::int64_t bytes) { return formattedByteCount(bytes, copy); };
    lines = {usageChangeText(size(*used), size(facts.disk->totalBytes), size(*facts.followUp.usedBytesAtMove),
                             copy)};
  }
  const auto note = [](const std::string& words) { return MacCleanCardNote{words}; };
  return group(forEach(lines, note),
               when(isBagged(), [&] { return when(facts.purgeProgress, note) | equalWidthDigits(); }),
               forEach(facts.news, note), when(isBagged(), [&] { return unreadableTrashNote(); }));
}

View MacCheckAfterMoveView::unreadableTrashNote() const {
  if (facts.purgeAvailability != unreadable) return {};
  if (!actions.onOpenFullDiskAccessSettings) return MacCleanCardNote{unreadableTrashText(copy)};
  return MacCleanCardLinkedNote{lockedTrashText(copy), openFullDiskAccessTitle(copy),
                                actions.onOpenFullDiskAccessSettings};
}

std::string movedToTrashAnnouncement(const MacTrashBatch& batch,
                                     const std::optional<DiskCapacitySnapshot>& disk,
                                     const TidewellCopy& copy) {
  return joinedCheckLine({}, movedSizeText(batch, copy), {movedToTrashText(copy), baggedText(disk, copy)},
                         copy);
}
