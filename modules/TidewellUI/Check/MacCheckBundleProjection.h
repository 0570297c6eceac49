#pragma once

#include "TidewellUI/Check/MacCheckDeviceFiles.h"
#include "TidewellUI/Check/MacCheckRow.h"

/// What was found in the folders that the user added.
struct MacCheckCustomFolderRow {
  std::int64_t bytes = 0;
  MacCheckBound bound = {};

  bool operator==(const MacCheckCustomFolderRow&) const = default;
};

/// The result of a check as people see it while some of it is chosen.
struct MacCheckBundleProjection {
  std::vector<MacCheckBundleRow> bundleRows = {};
  std::vector<MacCheckRow> fileRows = {};
  std::optional<MacCheckCustomFolderRow> customFolderRow = {};
  std::vector<MacCheckDeviceFileRow> deviceRows = {};
  /// Of the groups alone, as is `checkedBytes`: nothing else is moved from the result itself.
  std::int64_t foundBytes = 0;
  std::int64_t checkedBytes = 0;
  bool isFoundBytesLowerBound = false;
  bool isCheckedBytesLowerBound = false;

  bool operator==(const MacCheckBundleProjection&) const = default;
};
