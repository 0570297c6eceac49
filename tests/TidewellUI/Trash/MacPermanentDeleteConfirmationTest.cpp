#include <gtest/gtest.h>

#include "TidewellUI/Trash/MacPermanentDeleteConfirmation.h"
#include "TidewellUI/Trash/MacTrashPurgeRequest.h"
#include "desktop/TestDesktop.h"
#include "foundation/Trash.h"

namespace {

MacPermanentDeleteConfirmation confirmation(TrashPurgeScope scope, std::vector<std::int64_t> sizes,
                                            int backups, AppLanguage language) {
  std::vector<TrashItem> items;
  for (const std::int64_t size : sizes) items.push_back({.sizeBytes = size});
  if (sizes.size() > 2) items.back().isSizeLowerBound = true;
  return MacPermanentDeleteConfirmation::of(
      {.scope = scope,
       .items = std::make_shared<const std::vector<TrashItem>>(std::move(items)),
       .deviceBackupCount = backups},
      {language});
}

constexpr std::int64_t gigabyte = 1 << 30;

}  // namespace

TEST(MacPermanentDeleteConfirmation, SaysWhatIsDeletedAndWhatCantBeRestored) {
  using enum TrashPurgeScope;
  const auto moved = confirmation(itemsMovedFromApp, {gigabyte, gigabyte}, 2, AppLanguage::english);
  EXPECT_EQ(moved.title, "Delete 2 items that you moved to the Trash (2 GB)?");
  EXPECT_EQ(
      moved.message,
      "This can't be undone. This includes 2 device backups. Once deleted, you can't restore a device from "
      "them.");
  EXPECT_EQ(confirmation(itemsMovedFromApp, {gigabyte}, 0, AppLanguage::english).message,
            "This can't be undone.");

  const auto all = confirmation(wholeTrash, {gigabyte, gigabyte, 0}, 2, AppLanguage::korean);
  EXPECT_EQ(all.title, "휴지통에 있는 것 3개(최소 2GB)를 모두 지울까요?");
  EXPECT_EQ(all.message,
            "지우면 되돌릴 수 없어요. 이 앱이 옮기지 않은 것도 지워요. 다른 디스크의 휴지통은 그대로예요.");
  EXPECT_EQ(confirmation(wholeTrash, {gigabyte, 0, 0}, 0, AppLanguage::german).title,
            "Alle 3 Elemente im Papierkorb (mindestens 1 GB) löschen?");
}

TEST(MacPermanentDeleteConfirmation, SaysWhichDiskGetsTheRoom) {
  const TrashItem here = {.url = Trash::ofHome().folder() / "film"};
  const TrashItem there = {.url = Path("/proc/.Trash-1000/files/film")};
  const auto messageFor = [](std::vector<TrashItem> items) {
    const auto shared = std::make_shared<const std::vector<TrashItem>>(std::move(items));
    return MacPermanentDeleteConfirmation::of({.scope = TrashPurgeScope::itemsMovedFromApp, .items = shared},
                                              {AppLanguage::english})
        .message;
  };
  EXPECT_EQ(messageFor({here}), "This can't be undone.");
  EXPECT_EQ(messageFor({here, there}),
            "This can't be undone.\n\nDeleting what lies on another disk (proc) makes room there, not on the "
            "disk of your home folder.");
}

TEST(MacPermanentDeleteConfirmation, DeletesOnlyWhenToldTo) {
  TestDesktop desktop;
  int deletions = 0;
  const auto question = confirmation(TrashPurgeScope::wholeTrash, {gigabyte}, 0, AppLanguage::english);
  question.present(nullptr, {}, [&] { ++deletions; });
  ASSERT_TRUE(desktop.alert);
  for (const Dialog::Button& button : desktop.alert->buttons)
    EXPECT_EQ(button.isDefault, button.title == "Cancel");
  desktop.answerAlert("Cancel");
  EXPECT_EQ(deletions, 0);

  question.present(nullptr, {}, [&] { ++deletions; });
  desktop.answerAlert("Delete");
  EXPECT_EQ(deletions, 1);
}
