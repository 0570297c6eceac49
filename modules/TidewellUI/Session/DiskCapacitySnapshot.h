#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "foundation/Volume.h"

/// How full a disk is, or several of them together.
struct DiskCapacitySnapshot {
  std::int64_t totalBytes = 0;  ///< 0 when the disk doesn't say.
  std::int64_t freeBytes = 0;
  /// What is free without the system clearing up after itself first.
  std::optional<std::int64_t> immediatelyFreeBytes = {};
  std::string volumeName = {};
  std::string volumeIdentifier = {};  ///< Tells the disk from every other. Can be stored.
  std::int64_t reservedBytes = 0;     ///< Neither used nor free: kept back for the system.

  /// With figures from 0 to the total, and a trimmed name.
  static DiskCapacitySnapshot make(DiskCapacitySnapshot fields);
  /// The disk with the user's home folder, as of now. Waits for it.
  static DiskCapacitySnapshot read();
  static DiskCapacitySnapshot of(const VolumeSpace& space);
  static DiskCapacitySnapshot unavailable() { return {}; }

  /// Nothing when the disk doesn't say how large it is.
  std::optional<std::int64_t> usedBytes() const;

  bool operator==(const DiskCapacitySnapshot&) const = default;
};
