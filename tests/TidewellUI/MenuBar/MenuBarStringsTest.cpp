#include <gmock/gmock.h>
#include <limits>

#include "TidewellUI/MenuBar/TidewellMenuBarStrings.h"

namespace {

constexpr std::int64_t gigabyte = 1 << 30;

TidewellMenuBarStatusSnapshot disk(std::int64_t total, std::int64_t free) {
  return TidewellMenuBarStatusSnapshot::make({.diskTotalBytes = total, .diskFreeBytes = free});
}

}  // namespace

TEST(MenuBarStrings, SayHowMuchRoomIsLeft) {
  const TidewellMenuBarStrings english = {AppLanguage::english};
  EXPECT_EQ(english.freeSpaceCard(disk(500 * gigabyte, 40 * gigabyte)),
            (TidewellMenuBarFreeSpaceCard{.label = "Free space",
                                          .value = "40 GB",
                                          .detail = "460 GB of 500 GB used",
                                          .usedFraction = 0.92,
                                          .accessibilityLabel = "Free space 40 GB, 460 GB of 500 GB used"}));
  EXPECT_EQ(english.freeSpaceCard(disk(-5, 40)),
            (TidewellMenuBarFreeSpaceCard{.label = "Free space",
                                          .detail = "Couldn't read",
                                          .accessibilityLabel = "Free space, Couldn't read"}));
}

TEST(MenuBarStrings, LeaveOutWhatTheMachineDoesNotTell) {
  const TidewellMenuBarStrings strings = {AppLanguage::german};
  TidewellMenuBarStatusSnapshot snapshot = {.systemSnapshot = {.physicalMemoryBytes = 8 * gigabyte,
                                                               .usedMemoryBytes = 9 * gigabyte,
                                                               .normalizedCPULoad = 0.125}};
  EXPECT_EQ(strings.cpuText(snapshot), "CPU 13%");
  EXPECT_EQ(strings.memoryText(snapshot), "RAM 8 GB / 8 GB");
  snapshot.systemSnapshot = {.normalizedCPULoad = std::numeric_limits<double>::quiet_NaN()};
  EXPECT_EQ(strings.cpuText(snapshot), std::nullopt);
  EXPECT_EQ(strings.memoryText(snapshot), std::nullopt);
}

TEST(MenuBarStrings, RemindInWholeSentencesOfTheLanguage) {
  const std::vector<TidewellMenuBarReminder> reminders = {{}};
  const auto body = [&](AppLanguage language) {
    return TidewellMenuBarStrings{language}.reminderBody(reminders, disk(500 * gigabyte, 40 * gigabyte));
  };
  EXPECT_EQ(body(AppLanguage::english),
            "Free space 8% · 40 GB left · Review only; Pebblo does not clean anything from notifications.");
  EXPECT_EQ(body(AppLanguage::korean),
            "여유 공간 8% · 40GB 남음 · 검토 알림일 뿐이며 정리를 실행하지 않습니다.");
  EXPECT_EQ(body(AppLanguage::german),
            "Freier Speicher 8% · 40 GB übrig · Nur zur Prüfung. Pebblo bereinigt nichts aus "
            "Benachrichtigungen heraus.");
}
