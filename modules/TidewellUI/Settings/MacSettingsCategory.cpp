#include "TidewellUI/Settings/MacSettingsCategory.h"

std::string categoryTitle(MacSettingsCategory category, const TidewellCopy& copy) {
  switch (category) {
    case MacSettingsCategory::autoClean:
      return copy.text("자동 비우기", "Automatic cleanup");
    case MacSettingsCategory::scanScope:
      return copy.text("점검 범위", "Check Scope");
    case MacSettingsCategory::folderAccess:
      return copy.text("폴더 접근", "Folder Access");
    case MacSettingsCategory::display:
      return copy.text("화면", "Display");
    case MacSettingsCategory::notificationsAndUpdates:
      return copy.text("알림", "Notifications");
  }
  return {};
}

TidewellSymbol categorySymbol(MacSettingsCategory category) {
  switch (category) {
    case MacSettingsCategory::autoClean:
      return TidewellSymbol::clockArrowCirclepath;
    case MacSettingsCategory::scanScope:
      return TidewellSymbol::folder;
    case MacSettingsCategory::folderAccess:
      return TidewellSymbol::lockOpen;
    case MacSettingsCategory::display:
      return TidewellSymbol::textformatSize;
    case MacSettingsCategory::notificationsAndUpdates:
      return TidewellSymbol::bell;
  }
  return {};
}
