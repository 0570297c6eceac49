#include <gmock/gmock.h>

#include "TidewellUI/Settings/MacSettingsFacts.h"
#include "testsupport/TestZone.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Category = MacSettingsCategory;
using Item = MacSettingsItem;
using Guidance = MacAccessPolicy::AccessGuidanceKind;
using AutoClean = MacSettingsFacts::AutoCleanStatus;

std::string summary(const MacSettingsFacts& facts, Category category,
                    AppLanguage language = AppLanguage::english) {
  return facts.summary(category, {language}).value_or("nothing");
}

}  // namespace

TEST(MacSettingsFacts, HasOnlyWhatCanBeSetHere) {
  const MacSettingsFacts bare;
  EXPECT_THAT(bare.visibleCategories(), ElementsAre(Category::scanScope, Category::display));
  EXPECT_EQ(bare.resolvedCategory(Category::autoClean), Category::scanScope);
  EXPECT_EQ(bare.resolvedCategory(std::nullopt), Category::scanScope);
  EXPECT_EQ(bare.resolvedCategory(Category::display), Category::display);

  const MacSettingsFacts full = {.autoClean = AutoClean{AutoClean::Kind::unreadable},
                                 .hasPermissionDiagnostics = true,
                                 .remindersEnabled = false,
                                 .isUpdateAvailable = true};
  EXPECT_EQ(full.visibleCategories().size(), 5u);
  EXPECT_EQ(full.resolvedCategory(std::nullopt), Category::autoClean);
  EXPECT_THAT(full.items(Category::notificationsAndUpdates), ElementsAre(Item::reminders, Item::updates));
}

TEST(MacSettingsFacts, OffersTheWayToTheUsersFoldersThatTheEditionNeeds) {
  const auto items = [](std::optional<Guidance> guidance, bool hasBookmark) {
    return MacSettingsFacts{.accessGuidance = guidance, .hasHomeAccessBookmark = hasBookmark}.items(
        Category::folderAccess);
  };
  EXPECT_THAT(items({}, false), IsEmpty());
  EXPECT_THAT(items({}, true), ElementsAre(Item::homeFolderBookmark));
  EXPECT_THAT(items(Guidance::fullDiskAccess, false), ElementsAre(Item::fullDiskAccess));
  EXPECT_THAT(items(Guidance::fullDiskAccess, true),
              ElementsAre(Item::fullDiskAccess, Item::homeFolderBookmark));
  EXPECT_THAT(items(Guidance::homeFolderBookmark, false), ElementsAre(Item::homeFolderBookmark));
}

TEST(MacSettingsFacts, SumsUpEachCategory) {
  const TestZone zone("UTC");
  MacSettingsFacts facts = {.customFolderCount = 1,
                            .appearance = TidewellAppearanceMode::nightSky,
                            .textScale = TidewellTextScale::extraLarge};
  EXPECT_EQ(summary(facts, Category::scanScope), "Custom folders: 1, hidden items: none");
  EXPECT_EQ(summary(facts, Category::scanScope, AppLanguage::korean), "추가한 폴더 1개, 숨긴 항목 없음");
  EXPECT_EQ(summary(facts, Category::display), "English, Night sky, Extra Large text");
  EXPECT_THAT(summary(facts, Category::display, AppLanguage::japanese), testing::StartsWith("日本語、"));
  EXPECT_EQ(summary(facts, Category::notificationsAndUpdates), "nothing");
  facts.remindersEnabled = false;
  EXPECT_EQ(summary(facts, Category::notificationsAndUpdates), "Storage reminders off");

  EXPECT_EQ(summary(facts, Category::autoClean), "nothing");
  const std::pair<AutoClean, std::string> states[] = {
      {{AutoClean::Kind::unreadable}, "nothing"},
      {{AutoClean::Kind::off}, "Off"},
      {{AutoClean::Kind::on}, "On"},
      {{AutoClean::Kind::on, Date{0}}, "On, next check Jan 1, 12:00\u202FAM"}};
  for (const auto& [state, expected] : states) {
    facts.autoClean = state;
    EXPECT_EQ(summary(facts, Category::autoClean), expected);
  }

  EXPECT_EQ(summary(facts, Category::folderAccess), "nothing");
  facts.accessGuidance = Guidance::homeFolderBookmark;
  EXPECT_EQ(summary(facts, Category::folderAccess), "No folder selected yet");
  facts.hasHomeAccessBookmark = true;
  EXPECT_EQ(summary(facts, Category::folderAccess), "Folder selected");
}
