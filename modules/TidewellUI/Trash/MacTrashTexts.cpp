#include "TidewellUI/Trash/MacTrashTexts.h"

#include "TidewellUI/Wording/SkippedItemTexts.h"

std::string trashSizeText(std::int64_t bytes, bool isLowerBound, const TidewellCopy& copy) {
  return bytes == 0 && isLowerBound ? "" : boundedSize(bytes, boundOfSize(isLowerBound), copy);
}

std::optional<std::string> trashNoteText(const MacTrashSizeState& trash, const TidewellCopy& copy) {
  if (trash.kind == MacTrashSizeState::unreadable) return copy.couldNotReadText();
  return trash.bytes > 0 ? std::optional(trashSizeText(trash.bytes, trash.isLowerBound, copy)) : std::nullopt;
}

std::string openTrashTitle(const TidewellCopy& copy) {
  return copy.text("파일 관리자에서 휴지통 열기", "Open Trash in Files");
}

std::string deleteMovedItemsQuestion(std::int64_t count, std::string_view size, const TidewellCopy& copy) {
  if (size.empty())
    return copy.text(
        "직접 옮긴 것 {}개를 휴지통에서 지울까요?",
        {"Delete {} item that you moved to the Trash?", "Delete {} items that you moved to the Trash?"},
        count);
  return copy.text("직접 옮긴 것 {}개({})를 휴지통에서 지울까요?",
                   {"Delete {} item that you moved to the Trash ({})?",
                    "Delete {} items that you moved to the Trash ({})?"},
                   count, size);
}

std::string emptyTrashQuestion(std::int64_t count, std::string_view size, const TidewellCopy& copy) {
  if (count == 1)
    return copy.text("휴지통에 있는 것 {}개({})를 지울까요?", "Delete the {} item in the Trash ({})?", count,
                     size);
  return copy.text("휴지통에 있는 것 {}개({})를 모두 지울까요?", "Delete all {} items in the Trash ({})?",
                   count, size);
}

std::string deviceBackupWarningText(std::int64_t count, const TidewellCopy& copy) {
  return copy.text("기기 백업 {}개가 들어 있어요. 지우면 그 백업으로 기기를 복원할 수 없어요.",
                   {"This includes {} device backup. Once deleted, you can't restore a device from it.",
                    "This includes {} device backups. Once deleted, you can't restore a device from them."},
                   count);
}

std::string purgeProgressText(const MacTrashPurgeProgress& progress, const TidewellCopy& copy) {
  if (progress.fileCount > 0)
    return copy.text("지우는 중… {}/{} (파일 {}개)", "Deleting… {} of {} (files: {})", progress.done,
                     progress.total, progress.fileCount);
  return copy.text("지우는 중… {}/{}", "Deleting… {} of {}", progress.done, progress.total);
}

std::string purgeRefusalText(MacTrashPurgeRefusal refusal, const TidewellCopy& copy) {
  switch (refusal) {
    case MacTrashPurgeRefusal::otherWorkBusy:
      return copy.text("다른 작업이 도는 중이라 지우지 않았어요.", "Didn't delete: another task is running.");
    case MacTrashPurgeRefusal::alreadyPurging:
      return copy.text("이미 지우는 중이에요.", "Already deleting.");
    case MacTrashPurgeRefusal::nothingToDelete:
      return copy.text("지울 것이 없어요.", "Nothing to delete.");
  }
  return {};
}

std::string earlierMovedText(std::int64_t count, const TidewellCopy& copy) {
  return copy.text("전에 옮긴 것 {}개", "Moved earlier: {}", count);
}

std::string trashedStateText(TrashedState state, const std::string& place, const std::string& disk,
                             const TidewellCopy& copy) {
  switch (state) {
    case TrashedState::changed:
      return copy.text("옮긴 뒤에 바뀌었어요. 파일 관리자의 휴지통에서 복구하거나 지울 수 있어요.",
                       "Changed since the move: restore or delete in the file manager's Trash.");
    case TrashedState::partlyDeleted:
      return copy.text("일부가 지워졌어요.", "A part was deleted.");
    case TrashedState::blocked:
      return copy.text("원래 자리에 더 새로운 것이 있어요: {}", "Something newer is in the old place: {}",
                       place);
    case TrashedState::folderMissing:
      return copy.text("원래 있던 폴더가 없어졌어요. 되돌리려면 그 폴더를 다시 만드세요.",
                       "The folder it came from is gone: make it anew to put this back.");
    case TrashedState::outOfReach:
      return copy.text("디스크가 없거나 읽을 수 없어요: {}", "The disk isn't there, or can't be read: {}",
                       disk);
    case TrashedState::unidentified:
      return copy.text("다른 것과 구별할 수 없어요. 파일 관리자의 휴지통에서 복구하거나 지울 수 있어요.",
                       "Can't be told from other items: restore or delete in the file manager's Trash.");
    case TrashedState::whole:
    case TrashedState::back:
    case TrashedState::gone:
      break;
  }
  return {};
}

std::string unreadableLedgerText(const Path& file, const TidewellCopy& copy) {
  return copy.text(
      "전에 옮긴 것의 목록을 읽지 못해서, 앱을 연 뒤에 옮긴 것만 여기에 보여요. 이 파일을 고치거나 치우면 "
      "목록을 다시 만들어요: {}",
      "The list of what you moved earlier can't be read, so only what was moved since the app was opened "
      "shows here. A new list begins once this file is fixed or removed: {}",
      tildeAbbreviatedPath(file));
}

std::string unreadableTrashText(const TidewellCopy& copy) {
  return copy.text("휴지통을 읽지 못했어요. 파일 관리자에서 비울 수 있어요.",
                   "Couldn't read the Trash. You can empty it in the file manager.");
}

std::string lockedTrashText(const TidewellCopy& copy) {
  return copy.text(
      "권한이 없어서 휴지통을 읽지 못했을 수 있어요. 그 폴더를 읽을 수 있게 권한을 바꾸거나, 파일 관리자에서 "
      "비울 수 있어요.",
      "The Trash couldn't be read, possibly for lack of permission. Give yourself permission to read its "
      "folder, or empty it in the file manager.");
}

std::string openFullDiskAccessTitle(const TidewellCopy& copy) {
  return copy.text("전체 디스크 접근 설정 열기", "Open Full Disk Access Settings");
}
