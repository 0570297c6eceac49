#include "TidewellUI/Trash/MacTrashTexts.h"

#include <fmt/format.h>

#include "CleanerCore/Model/ByteSizeFormatter.h"
#include "TidewellUI/Language/Translation.h"

std::string inlineSizeText(std::int64_t bytes, bool isLowerBound, AppLanguage language) {
  const std::string size = ByteSizeFormatter::format(bytes, rawValue(language));
  return isLowerBound ? copyText("최소 " + size, "at least " + size, language) : size;
}

std::string deleteMovedItemsQuestion(std::int64_t count, std::string_view size, AppLanguage language) {
  return copyText(fmt::format("직접 옮긴 것 {}개({})를 휴지통에서 지울까요?", count, size),
                  count == 1 ? fmt::format("Delete 1 item you moved ({}) from the Trash?", size)
                             : fmt::format("Delete {} items you moved ({}) from the Trash?", count, size),
                  language);
}

std::string emptyTrashQuestion(std::int64_t count, std::string_view size, AppLanguage language) {
  return copyText(fmt::format("휴지통에 있는 것 {}개({})를 모두 지울까요?", count, size),
                  count == 1 ? fmt::format("Delete the 1 item in the Trash ({})?", size)
                             : fmt::format("Delete all {} items in the Trash ({})?", count, size),
                  language);
}

std::string deviceBackupWarningText(std::int64_t count, AppLanguage language) {
  return copyText(
      fmt::format("기기 백업 {}개가 들어 있어요. 지우면 그 백업으로 기기를 복원할 수 없어요.", count),
      count == 1
          ? "This includes 1 device backup. Once deleted, you can't restore a device from it."
          : fmt::format(
              "This includes {} device backups. Once deleted, you can't restore a device from them.", count),
      language);
}
