#include <gtest/gtest.h>

#include "TidewellUI/Design/TidewellLook.h"
#include "TidewellUI/Trash/MacTrashScreen.h"
#include "views/ViewDriver.h"
#include "views/Views.h"

TEST(MacTrashScreen, LeavesStopWhereItIsHoweverLongTheTextsGet) {
  for (const AppLanguage language : allCases<AppLanguage>()) {
    const TidewellCopy copy = {language};
    const std::string stop = copy.text("멈추기", "Stop");
    for (const auto scale : {TidewellTextScale::standard, TidewellTextScale::extraLarge}) {
      for (const auto scope : {TrashPurgeScope::itemsMovedFromApp, TrashPurgeScope::wholeTrash}) {
        const auto page = [&](std::int64_t done, std::int64_t files) {
          const MacTrashScreenState state = {
              .purge =
                  MacTrashPurgeProgress{.scope = scope, .done = done, .total = 1'234, .fileCount = files}};
          return MacTrashScreen{.state = state, .copy = copy}
                 | tidewellLook({.textScale = scale, .language = language});
        };
        ViewDriver driver(page(0, 0), {640, 700});
        const Rect place = driver.find(stop).bounds;
        driver.show(page(1'033, 400'000));
        EXPECT_EQ(driver.find(stop).bounds, place) << stop;
      }
    }
  }
}
