#include "TidewellUI/Trash/MacPermanentDeleteConfirmation.h"

#include <algorithm>

#include "TidewellUI/Session/MacTrashPurgeOutcome.h"
#include "TidewellUI/Trash/MacTrashPurgeRequest.h"
#include "TidewellUI/Trash/MacTrashTexts.h"
#include "TidewellUI/Wording/MacCheckTexts.h"
#include "desktop/Alert.h"

MacPermanentDeleteConfirmation MacPermanentDeleteConfirmation::of(const MacTrashPurgeRequest& request,
                                                                  const TidewellCopy& copy) {
  const bool isWholeTrash = request.scope == TrashPurgeScope::wholeTrash;
  const bool isLowerBound = std::ranges::any_of(*request.items, &TrashItem::isSizeLowerBound);
  const std::int64_t bytes = trashItemsTotalBytes(*request.items);
  const bool isKnown = isWholeTrash || bytes > 0 || !isLowerBound;
  const std::string size = isKnown ? inlineSizeText(bytes, isLowerBound, copy) : "";
  const auto count = static_cast<std::int64_t>(request.items->size());

  std::string message = copy.text("지우면 되돌릴 수 없어요.", "This can't be undone.");
  const std::string_view blank = message.ends_with("。") ? "" : " ";
  if (isWholeTrash) {
    message +=
        std::string(blank)
        + copy.text("이 앱이 옮기지 않은 것도 지워요. 다른 디스크의 휴지통은 그대로예요.",
                    "This includes items this app didn't move. The Trash of other disks stays as it is.");
  } else if (request.deviceBackupCount > 0) {
    message += std::string(blank) + deviceBackupWarningText(request.deviceBackupCount, copy);
  }
  const auto otherDisks = otherDisksOf(*request.items);
  if (!otherDisks.empty()) message += "\n\n" + otherDisksText(otherDisks, copy);
  return {.title = isWholeTrash ? emptyTrashQuestion(count, size, copy)
                                : deleteMovedItemsQuestion(count, size, copy),
          .message = message,
          .cancelTitle = copy.cancelTitle(),
          .deleteTitle = copy.text("지우기", "Delete")};
}

void MacPermanentDeleteConfirmation::present(Window* window, const TidewellLook& look,
                                             std::function<void()> deleteItems) const {
  using Role = Dialog::Button::Role;
  const Dialog::Button cancel = {
      .title = cancelTitle, .action = [] {}, .role = Role::cancel, .isDefault = true};
  const Dialog::Button remove = {
      .title = deleteTitle, .action = std::move(deleteItems), .role = Role::destructive};
  Alert::show({.id = "permanentDelete", .title = title, .message = message, .buttons = {cancel, remove}},
              window, tidewellLook(look));
}
