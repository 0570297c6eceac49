#include "TidewellUI/Trash/MacTrashTexts.h"

std::string deleteMovedItemsQuestion(std::int64_t count, std::string_view size, const TidewellCopy& copy) {
  return copy.text(
      "직접 옮긴 것 {}개({})를 휴지통에서 지울까요?",
      {"Delete 1 item you moved ({1}) from the Trash?", "Delete {} items you moved ({}) from the Trash?"},
      count, size);
}

std::string emptyTrashQuestion(std::int64_t count, std::string_view size, const TidewellCopy& copy) {
  return copy.text("휴지통에 있는 것 {}개({})를 모두 지울까요?",
                   {"Delete the 1 item in the Trash ({1})?", "Delete all {} items in the Trash ({})?"}, count,
                   size);
}

std::string deviceBackupWarningText(std::int64_t count, const TidewellCopy& copy) {
  return copy.text("기기 백업 {}개가 들어 있어요. 지우면 그 백업으로 기기를 복원할 수 없어요.",
                   {"This includes 1 device backup. Once deleted, you can't restore a device from it.",
                    "This includes {} device backups. Once deleted, you can't restore a device from them."},
                   count);
}
