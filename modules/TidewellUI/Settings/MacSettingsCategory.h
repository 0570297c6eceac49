#pragma once

#include "TidewellUI/Design/TidewellSymbol.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// The groups of the settings page, in the order of its list.
enum class MacSettingsCategory {
  autoClean,
  scanScope,  ///< Where a check looks, and what it leaves alone.
  folderAccess,
  display,
  notificationsAndUpdates
};
constexpr auto enumNames(MacSettingsCategory) {
  return caseNames("autoClean", "scanScope", "folderAccess", "display", "notificationsAndUpdates");
}

std::string categoryTitle(MacSettingsCategory category, const TidewellCopy& copy);
TidewellSymbol categorySymbol(MacSettingsCategory category);
