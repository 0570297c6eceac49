#include "TidewellUI/Settings/MacSettingsFacts.h"

#include <algorithm>

#include "TidewellUI/Design/TidewellLookTexts.h"
#include "TidewellUI/Wording/TimeTexts.h"

namespace {

using Guidance = MacAccessPolicy::AccessGuidanceKind;

std::string customFoldersText(std::int64_t count, const TidewellCopy& copy) {
  if (count == 0) return copy.text("추가한 폴더 없음", "Custom folders: none");
  return copy.text("추가한 폴더 {}개", "Custom folders: {}", count);
}

std::string ignoredItemsText(std::int64_t count, const TidewellCopy& copy) {
  if (count == 0) return copy.text("숨긴 항목 없음", "hidden items: none");
  return copy.text("숨긴 항목 {}개", "hidden items: {}", count);
}

std::string textScaleText(TidewellTextScale scale, const TidewellCopy& copy) {
  switch (scale) {
    case TidewellTextScale::standard:
      return copy.text("글자 표준", "Standard text");
    case TidewellTextScale::large:
      return copy.text("글자 크게", "Large text");
    case TidewellTextScale::extraLarge:
      return copy.text("글자 아주 크게", "Extra Large text");
  }
  return {};
}

}  // namespace

std::vector<MacSettingsItem> MacSettingsFacts::items(MacSettingsCategory category) const {
  using Item = MacSettingsItem;
  std::vector<Item> items;
  const auto add = [&](Item item, bool isThere) {
    if (isThere) items.push_back(item);
  };
  switch (category) {
    case MacSettingsCategory::autoClean:
      add(Item::autoClean, autoClean.has_value());
      break;
    case MacSettingsCategory::scanScope:
      return {Item::customFolders, Item::ignoredItems, Item::protectedPaths};
    case MacSettingsCategory::folderAccess:
      add(Item::fullDiskAccess, accessGuidance == Guidance::fullDiskAccess);
      add(Item::homeFolderBookmark, hasHomeAccessBookmark || accessGuidance == Guidance::homeFolderBookmark);
      add(Item::accessDiagnostics, hasPermissionDiagnostics);
      break;
    case MacSettingsCategory::display:
      return {Item::language, Item::appearance, Item::textScale, Item::mainAnimal};
    case MacSettingsCategory::notificationsAndUpdates:
      add(Item::reminders, remindersEnabled.has_value());
      add(Item::updates, isUpdateAvailable);
      break;
  }
  return items;
}

std::vector<MacSettingsCategory> MacSettingsFacts::visibleCategories() const {
  std::vector<MacSettingsCategory> visible;
  for (const MacSettingsCategory category : allCases<MacSettingsCategory>())
    if (!items(category).empty()) visible.push_back(category);
  return visible;
}

MacSettingsCategory MacSettingsFacts::resolvedCategory(std::optional<MacSettingsCategory> selected) const {
  if (selected && !items(*selected).empty()) return *selected;
  return visibleCategories().front();  // Two of them are always there.
}

std::optional<std::string> MacSettingsFacts::summary(MacSettingsCategory category,
                                                     const TidewellCopy& copy) const {
  const std::string separator(copy.listSeparator());
  switch (category) {
    case MacSettingsCategory::autoClean:
      return autoCleanSummary(copy);
    case MacSettingsCategory::scanScope:
      return customFoldersText(customFolderCount, copy) + separator
             + ignoredItemsText(ignoredItemCount, copy);
    case MacSettingsCategory::folderAccess:
      return folderAccessSummary(copy);
    case MacSettingsCategory::display:
      return std::string(nativeName(copy.language)) + separator + appearanceModeName(appearance, copy)
             + separator + textScaleText(textScale, copy);
    case MacSettingsCategory::notificationsAndUpdates:
      if (!remindersEnabled) return std::nullopt;
      return *remindersEnabled ? copy.text("저장공간 알림 켜짐", "Storage reminders on")
                               : copy.text("저장공간 알림 꺼짐", "Storage reminders off");
  }
  return std::nullopt;
}

std::optional<std::string> MacSettingsFacts::autoCleanSummary(const TidewellCopy& copy) const {
  if (!autoClean || autoClean->kind == AutoCleanStatus::Kind::unreadable) return std::nullopt;
  if (autoClean->kind == AutoCleanStatus::Kind::off) return copy.text("꺼짐", "Off");
  if (!autoClean->nextCheck) return copy.text("켜짐", "On");
  return copy.text("켜짐, 다음 확인 {}", "On, next check {}",
                   formattedNoticeDate(*autoClean->nextCheck, copy));
}

std::optional<std::string> MacSettingsFacts::folderAccessSummary(const TidewellCopy& copy) const {
  if (accessGuidance == Guidance::fullDiskAccess)
    return copy.text("전체 디스크 접근은 시스템 설정에서 켜요",
                     "Full Disk Access is managed in System Settings");
  if (hasHomeAccessBookmark) return copy.text("폴더를 골랐어요", "Folder selected");
  if (accessGuidance) return copy.text("아직 고른 폴더가 없어요", "No folder selected yet");
  return std::nullopt;
}
