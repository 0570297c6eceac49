#pragma once

#include <cstdint>
#include <optional>
#include <string>

/// How full the disk with the user's home folder is.
struct DiskCapacitySnapshot {
  std::int64_t totalBytes = 0;  ///< 0 when the disk doesn't say.
  std::int64_t freeBytes = 0;
  /// What is free without the system clearing up after itself first.
  std::optional<std::int64_t> immediatelyFreeBytes = {};
  std::string volumeName = {};

  /// With figures from 0 to the total, and a trimmed name.
  static DiskCapacitySnapshot make(DiskCapacitySnapshot fields);
  /// As of now. Waits for the disk.
  static DiskCapacitySnapshot read();
  static DiskCapacitySnapshot unavailable() { return {}; }

  /// Nothing when the disk doesn't say how large it is.
  std::optional<std::int64_t> usedBytes() const;

  bool operator==(const DiskCapacitySnapshot&) const = default;
};
