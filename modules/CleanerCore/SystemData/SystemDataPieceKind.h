#pragma once

#include "foundation/Enumeration.h"

/// The pieces of what the user sees as "System Data", in the order in which they are measured.
enum class SystemDataPieceKind {
  userCaches,
  userLogs,
  xcodeBuildData,
  developerCaches,
  appContainers,
  applicationSupport,
  deviceBackups,
  deviceSoftwareUpdates,
  containerAndVMImages,
  swapAndSleepImage,
  systemCachesAndLogs,
  operatingSystem,
};
constexpr auto enumNames(SystemDataPieceKind) {
  return caseNames("userCaches", "userLogs", "xcodeBuildData", "developerCaches", "appContainers",
                   "applicationSupport", "deviceBackups", "deviceSoftwareUpdates", "containerAndVMImages",
                   "swapAndSleepImage", "systemCachesAndLogs", "operatingSystem");
}

/// What can be done about a piece.
enum class SystemDataAction {
  appCanClear,    ///< This app cleans it up.
  guidance,       ///< The user can, and gets told how.
  systemManaged,  ///< The system looks after it.
  cannotReduce,
};
