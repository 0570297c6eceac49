#pragma once

#include <optional>
#include <vector>

#include "TidewellUI/Check/MacCheckCandidates.h"
#include "TidewellUI/Wording/MacDeviceFileKind.h"

/// What a check found of one kind of device files.
struct MacCheckDeviceFileRow {
  MacDeviceFileKind id = {};
  /// Absent when nothing was found, but not everything could be read.
  std::optional<std::int64_t> bytes = {};
  MacCheckBound bound = {};

  /// Nothing when there is nothing to say of the kind.
  static std::optional<MacCheckDeviceFileRow> of(MacDeviceFileKind kind, const ScanReport& report);
  static std::vector<MacCheckDeviceFileRow> rows(const ScanReport& report);

  bool operator==(const MacCheckDeviceFileRow&) const = default;
};

CleanupCategory categoryOf(MacDeviceFileKind kind);

/// In the order of their page.
MacCheckCandidates deviceFileCandidates(MacDeviceFileKind kind, const ScanReport& report);

/// How many were left out because somebody seems to be working with them.
std::int64_t recentlyModifiedDeviceFileSkipCount(MacDeviceFileKind kind, const ScanReport& report);
