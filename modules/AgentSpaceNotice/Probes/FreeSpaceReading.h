#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "foundation/Path.h"

/// One measurement of the room on a volume. What could not be read is absent.
struct FreeSpaceReading {
  /// Room that counts what the system would free on demand. Never less than `immediateBytes`: a figure
  /// that says so is dropped.
  std::optional<std::int64_t> importantBytes;
  /// Room there is right now.
  std::optional<std::int64_t> immediateBytes;
  std::optional<std::string> volumeName;
  /// False when the volume's files lie on another machine.
  std::optional<bool> isLocalVolume;

  FreeSpaceReading() = default;
  FreeSpaceReading(std::optional<std::int64_t> important, std::optional<std::int64_t> immediate,
                   std::optional<std::string> name, std::optional<bool> isLocal);

  /// Measures the volume that holds `item`.
  static FreeSpaceReading ofVolumeAt(const Path& item);

  /// The important figure where it's known, else the immediate one.
  std::optional<std::int64_t> freeBytes() const { return importantBytes ? importantBytes : immediateBytes; }

  bool operator==(const FreeSpaceReading&) const = default;
};
