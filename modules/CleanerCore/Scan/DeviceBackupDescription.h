#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "foundation/Date.h"
#include "foundation/Path.h"

class PropertyList;

/// What the backup of a phone or tablet says about itself.
struct DeviceBackupDescription {
  std::optional<std::string> deviceName = {};
  std::optional<std::string> productName = {};
  std::optional<Date> lastBackupDate = {};

  /// Reads the "Info.plist" in the folder of a backup. Nothing when the folder is a link, or when that is no
  /// regular file, larger than `maximumSize` or no property list. A field that it lacks is absent.
  static std::optional<DeviceBackupDescription> read(const Path& backup,
                                                     std::uint64_t maximumSize = 16 * 1024 * 1024);

  /// A text that somebody else chose, made fit for one line of ours: without control and other invisible
  /// characters, and cut to 80. Nothing when `value` is no text or nothing is left of it.
  static std::optional<std::string> displayText(const PropertyList* value);

  bool operator==(const DeviceBackupDescription&) const = default;
};
