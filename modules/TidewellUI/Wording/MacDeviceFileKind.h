#pragma once

#include "foundation/Enumeration.h"

/// What this computer keeps of phones and tablets.
enum class MacDeviceFileKind { backups, softwareUpdates };
constexpr auto enumNames(MacDeviceFileKind) {
  return caseNames("backups", "softwareUpdates");
}
