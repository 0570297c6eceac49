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
  EXPECT_EQ(body(AppLanguage::english), "40 GB (8%) left. Nothing was moved.");
  EXPECT_EQ(body(AppLanguage::korean), "40GB(8%) 남았어요. 옮긴 것은 없어요.");
  EXPECT_EQ(body(AppLanguage::german), "Noch 40 GB (8%) frei. Es wurde nichts verschoben.");
}
