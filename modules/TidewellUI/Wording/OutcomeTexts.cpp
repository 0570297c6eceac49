#include "TidewellUI/Wording/OutcomeTexts.h"

#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "TidewellUI/Wording/SkippedItemTexts.h"
#include "foundation/VisibleText.h"

using enum OutcomeKind;
using Lines = std::vector<std::string>;

namespace {

/// Follows the name of the item.
std::string causeText(const LeftItem& item, const TidewellCopy& copy) {
  switch (item.reason.cause) {
    case ItemCause::missing:
      return copy.text("이제 없어요", "it's no longer there");
    case ItemCause::recentlyModified:
    case ItemCause::writtenBySession:
    case ItemCause::changed:
      return copy.text("그사이에 바뀌었어요", "it has changed in the meantime");
    case ItemCause::inUse:
      return copy.text("프로그램이 실행 중이에요", "its program is running");
    case ItemCause::nameTaken:
      return copy.text("{}에 새것이 있어요", "there is a new one at {}", tildeAbbreviatedPath(item.place));
    case ItemCause::folderMissing:
      return copy.text("원래 있던 폴더가 없어졌거나 바뀌었어요", "its folder is gone or was replaced");
    case ItemCause::keptCopyMissing:
      return copy.text("남겨 둘 사본이 없어졌거나 바뀌었어요", "the copy to keep is gone or has changed");
    case ItemCause::partlyDeleted:
      return copy.text("일부가 지워졌어요", "a part of it was deleted");
    case ItemCause::noAccess:
    case ItemCause::closedFolder:
    case ItemCause::trashOfAdministrator:
      return copy.text("권한이 없어요", "no permission");
    case ItemCause::unreadable:
      return copy.text("읽거나 쓸 수 없어요", "it can't be read or written");
    case ItemCause::diskMissing:
      return copy.text("디스크가 없거나 읽을 수 없어요", "its disk isn't there, or can't be read");
    case ItemCause::diskFull:
      return copy.text("디스크가 가득 찼어요", "the disk is full");
    case ItemCause::diskReadOnly:
      return copy.text("디스크가 읽기 전용이에요", "the disk is read-only");
    case ItemCause::noTrash:
      return copy.text("이 디스크에는 휴지통이 없어요", "the disk has no Trash");
    case ItemCause::empty:
    case ItemCause::freesNothing:
    case ItemCause::protectedData:
    case ItemCause::underVersionControl:
    case ItemCause::symbolicLink:
    case ItemCause::outsideScope:
    case ItemCause::scanRoot:
    case ItemCause::deviceFiles:
    case ItemCause::tooLarge:
    case ItemCause::notCompared:
    case ItemCause::noTime:
      return copy.text("정리하지 않는 것이에요", "Pebblo doesn't clean this up");
    case ItemCause::folderNotGranted:
    case ItemCause::otherVolume:
    case ItemCause::other:
      return copy.skipReasonText(item.reason.text);
  }
  return {};
}

std::string refusalText(OutcomeRefusal refusal, const TidewellCopy& copy) {
  switch (refusal) {
    case OutcomeRefusal::busy:
      return copy.text("다른 작업이 진행 중이라 옮기지 않았어요. 끝난 뒤 다시 눌러 주세요.",
                       "Nothing was moved because another task was running. Try again when it finishes.");
    case OutcomeRefusal::outdated:
      return copy.text(
          "점검 결과가 바뀌어 옮기지 않았어요. 바뀐 결과를 보고 다시 눌러 주세요.",
          "Nothing was moved because the check results changed. Review the new results and try again.");
    case OutcomeRefusal::nothingLeft:
      return copy.text("확인한 항목이 더는 목록에 없어 옮기지 않았어요.",
                       "Nothing was moved because the items you confirmed are no longer in the list.");
    case OutcomeRefusal::notEligible:
      return copy.noLongerEligibleMessage();
  }
  return {};
}

std::string fullDiskAdvice(const TidewellCopy& copy) {
  return copy.text(
      "디스크가 가득 차서 다 옮기지 못했어요. 파일 관리자에서 큰 파일이나 작은 파일 여러 개를 완전히 "
      "지우거나, 휴지통에 든 것이 있으면 비운 뒤 다시 해 보세요.",
      "Not everything could be moved because the disk is full. Delete a large file or many small "
      "ones for good in the file manager, or empty the Trash if there is something in it, then try again.");
}

std::string recordFailureNotice(const TidewellCopy& copy) {
  return copy.text("방금 한 일을 기록에 남기지 못했어요.", "Couldn't save a record of what was just done.");
}

std::string restoredCountText(const RestoreOutcome& outcome, const TidewellCopy& copy) {
  return copy.text("{}개 복원됨, {}개 실패", "{} restored, {} failed", outcome.doneCount,
                   outcome.failedCount);
}

std::string nothingPutBackText(const TidewellCopy& copy) {
  return copy.text("되돌린 것이 없어요.", "Nothing was put back.");
}

void append(Lines& lines, Lines more) {
  lines.insert(lines.end(), std::make_move_iterator(more.begin()), std::make_move_iterator(more.end()));
}

/// How an undo ended, after `summary` what stayed in the Trash and why.
Lines undoLines(const std::optional<std::string>& summary, const RestoreOutcome& outcome,
                const TidewellCopy& copy) {
  Lines lines;
  if (outcome.kind == cancelled) lines.push_back(copy.text("멈췄어요.", "Stopped."));
  if (summary) lines.push_back(*summary);
  append(lines, leftItemLines(outcome, copy));
  if (outcome.remadeCount > 0)
    lines.push_back(
        copy.text("{}개는 프로그램이 그사이에 새로 만들었어요. 옛것은 휴지통에 있어요.",
                  {"Its program has made {} item anew in the meantime; the old one stays in the Trash.",
                   "Their programs have made {} items anew in the meantime; the old ones stay in the "
                   "Trash."},
                  outcome.remadeCount));
  if (outcome.auditWriteFailed) lines.push_back(recordFailureNotice(copy));
  return lines;
}

}  // namespace

Lines leftItemLines(const CleanupOutcome& outcome, const TidewellCopy& copy) {
  Lines lines;
  for (const LeftItem& item : outcome.firstLeft)
    lines.push_back(copy.text("{}: {}", "{}: {}", visibleText(item.name), causeText(item, copy)));
  if (const auto more = outcome.failedCount - std::ssize(outcome.firstLeft); more > 0)
    lines.push_back(copy.text("그 밖에 {}개", "And {} more", more));
  return lines;
}

Lines outcomeLines(const MoveOutcome& outcome, const TidewellCopy& copy) {
  if (outcome.refusal) return {refusalText(*outcome.refusal, copy)};
  Lines lines;
  if (outcome.kind == cancelled) lines.push_back(copy.text("멈췄어요.", "Stopped."));
  if (outcome.kind != done && outcome.requestedCount == 0) {
    lines.push_back(refusalText(OutcomeRefusal::nothingLeft, copy));
  } else if (outcome.kind != done && outcome.doneCount > 0) {
    lines.push_back(copy.text("{1}개 가운데 {0}개, {2}를 휴지통으로 옮겼어요",
                              "Moved {} of {} items to the Trash, {}", outcome.doneCount,
                              outcome.requestedCount,
                              inlineSizeText(outcome.doneBytes, outcome.isDoneBytesLowerBound, copy)));
  } else if (outcome.kind != done) {
    lines.push_back(copy.text("휴지통으로 옮긴 것이 없어요.", "Nothing was moved to the Trash."));
  }
  append(lines, leftItemLines(outcome, copy));
  if (outcome.stoppedBy == ItemCause::diskFull) lines.push_back(fullDiskAdvice(copy));
  if (outcome.stoppedBy == ItemCause::trashOfAdministrator)
    lines.push_back(copy.skipReasonText(StorageScannerSkipReason::trashOfAdministrator));
  if (outcome.auditWriteFailed) lines.push_back(recordFailureNotice(copy));
  return lines;
}

Lines outcomeLines(const RestoreOutcome& outcome, const TidewellCopy& copy) {
  if (outcome.kind == done) return undoLines(std::nullopt, outcome, copy);
  if (outcome.doneCount == 0) return undoLines(nothingPutBackText(copy), outcome, copy);
  if (outcome.leftCount == 0 || !outcome.leftBytes)
    return undoLines(restoredCountText(outcome, copy), outcome, copy);
  return undoLines(
      copy.text("{1}개 가운데 {0}개를 되돌렸어요. 휴지통에 남은 것: {2}개, {3}",
                "Put back {} of {} items. Still in the Trash: {} ({})", outcome.doneCount,
                outcome.requestedCount, outcome.leftCount, formattedByteCount(*outcome.leftBytes, copy)),
      outcome, copy);
}

Lines restoreResultLines(const RestoreOutcome& outcome, const TidewellCopy& copy) {
  const bool didNothing = outcome.doneCount + outcome.failedCount == 0;
  return undoLines(didNothing ? nothingPutBackText(copy) : restoredCountText(outcome, copy), outcome, copy);
}
