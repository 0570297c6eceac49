#pragma once

#include <optional>

#include "CleanerCore/Model/CleanupCandidate.h"

/// Tells which places hold the backups and updates of phones and tablets. Goes by the names alone, in any
/// letter case and below any folder, so that other disks and other people's homes count, too.
struct DeviceFileRootMatch {
  CleanupCategory category = {};
  bool isRootItself = false;  ///< Not something inside it.

  /// The folder of device files that `url` is or lies in, if it does.
  static std::optional<DeviceFileRootMatch> match(const Path& url);
  /// The path of that folder, in the letter case of `url`.
  static std::optional<Path> rootURL(const Path& url);

  static bool isInsideDeviceFileRoot(const Path& url) { return match(url).has_value(); }
  /// By its category or by its place.
  static bool isDeviceFileCandidate(const CleanupCandidate& candidate);

  bool operator==(const DeviceFileRootMatch&) const = default;
};
