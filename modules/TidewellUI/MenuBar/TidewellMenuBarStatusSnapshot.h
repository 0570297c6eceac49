#pragma once

#include "CleanerCore/Insights/SystemResourceSnapshot.h"

/// How full the user's disk is and how busy the machine, at one moment.
struct TidewellMenuBarStatusSnapshot {
  Date capturedAt = {};
  std::int64_t diskTotalBytes = 0;  ///< 0 when the disk doesn't say.
  std::int64_t diskFreeBytes = 0;
  std::int64_t diskReservedBytes = 0;  ///< Neither used nor free: kept back for the system.
  SystemResourceSnapshot systemSnapshot = {};

  /// With figures from 0 to the total.
  static TidewellMenuBarStatusSnapshot make(TidewellMenuBarStatusSnapshot fields);
  /// As of now. Waits for the disk.
  static TidewellMenuBarStatusSnapshot capture();

  std::int64_t diskUsedBytes() const { return diskTotalBytes - diskFreeBytes - diskReservedBytes; }
  // From 0 to 1; 0 when the disk doesn't say.
  double diskUsedFraction() const;
  double diskFreeFraction() const;

  bool operator==(const TidewellMenuBarStatusSnapshot&) const = default;
};
