#pragma once

#include <optional>
#include <string>

#include "CleanerCore/Model/CleanupCategory.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "foundation/Path.h"

enum class DeveloperCleanupAdvisoryKind {
  xcodeDerivedData,
  simulatorCaches,
  simulatorDeviceCaches,  ///< Of one virtual device.
  xcodeDeviceSupport,
  developerToolCaches,
  packageManagerCaches,
  buildArchives
};
constexpr auto enumNames(DeveloperCleanupAdvisoryKind) {
  return caseNames("xcodeDerivedData", "simulatorCaches", "simulatorDeviceCaches", "xcodeDeviceSupport",
                   "developerToolCaches", "packageManagerCaches", "buildArchives");
}

/// What a developer should know before something is cleaned up that a tool made.
struct DeveloperCleanupAdvisory {
  DeveloperCleanupAdvisoryKind kind = {};
  std::string title = {};
  std::string summary = {};       ///< What it is.
  std::string regeneration = {};  ///< Whether it comes back.
  std::string impact = {};        ///< What losing it costs.
  std::string prerequisite = {};  ///< What to do first.
  std::string action = {};

  static DeveloperCleanupAdvisory of(DeveloperCleanupAdvisoryKind kind, const TidewellCopy& copy);
  /// Nothing for categories that aren't about developer tools.
  static std::optional<DeveloperCleanupAdvisory> of(CleanupCategory category, const Path& path,
                                                    const TidewellCopy& copy);

  /// All of it, for a screen reader.
  std::string combinedText() const;

  bool operator==(const DeveloperCleanupAdvisory&) const = default;
};
