#pragma once

#include "TidewellUI/Session/MacFullDiskAccessProbe.h"

/// How the program gets at the user's files, and whether it may look at them now.
struct MacAccessPolicy {
  bool supportsDirectDistributionScans =
      false;  ///< By its edition, it needs nobody to choose a folder first.
  bool hasHomeAccessBookmark = false;
  std::optional<std::string> obstacle = {};  ///< Works with that access now, in words.
  MacFullDiskAccessStatus fullDiskAccessStatus = {};

  /// What people who lack access are told about.
  enum class AccessGuidanceKind { homeFolderBookmark, fullDiskAccess };
  AccessGuidanceKind accessGuidanceKind() const {
    return supportsDirectDistributionScans ? AccessGuidanceKind::fullDiskAccess
                                           : AccessGuidanceKind::homeFolderBookmark;
  }
  bool canStartScan() const {
    return !obstacle && (supportsDirectDistributionScans || hasHomeAccessBookmark);
  }
  bool hasPassedFullDiskAccessProbe() const {
    return supportsDirectDistributionScans && fullDiskAccessStatus == MacFullDiskAccessStatus::probePassed;
  }

  bool operator==(const MacAccessPolicy&) const = default;
};
