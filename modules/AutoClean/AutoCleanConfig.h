#pragma once

#include <cstdint>
#include <set>
#include <string>

#include "foundation/Record.h"

/// What automatic cleanup may clean up.
enum class AutoCleanTargetKind {
  workspaceBuildOutput,  ///< Build output that git ignores, in folders where coding agents worked.
  xcodeDerivedData,      ///< What Xcode keeps for each project.
};
constexpr auto enumNames(AutoCleanTargetKind) {
  return caseNames("workspaceBuildOutput", "xcodeDerivedData");
}

enum class AutoCleanDisposal {
  trashThenPurge,  ///< To the Trash, and out of it after `AutoCleanConfig::trashRetention`.
  deleteImmediately,
};
constexpr auto enumNames(AutoCleanDisposal) {
  return caseNames("trashThenPurge", "deleteImmediately");
}

/// What the user wants of automatic cleanup. It's off until they agree to it.
struct AutoCleanConfig {
  static constexpr std::int64_t leastStaleAfterDays = 3;
  static constexpr std::int64_t mostStaleAfterDays = 180;
  /// How many seconds people have for taking something out of the Trash before automatic cleanup empties it.
  static constexpr double trashRetention = 7 * 24 * 60 * 60;

  bool isEnabled = false;
  std::set<AutoCleanTargetKind> enabledKinds = {AutoCleanTargetKind::workspaceBuildOutput,
                                                AutoCleanTargetKind::xcodeDerivedData};
  std::int64_t staleAfterDays = 14;  ///< Only what nobody has touched for so long is cleaned up.
  std::int64_t checkHour = 12;
  std::int64_t checkMinute = 0;
  AutoCleanDisposal disposal = AutoCleanDisposal::trashThenPurge;
  std::set<std::string> excludedWorkingFolders = {};  ///< Paths as `canonicalFolderPath` gives them.
  /// The stored settings were damaged or of a later version, so they were read as turned off. Never stored,
  /// and two settings that differ in nothing else are equal.
  bool wasPartlyUnreadable = false;

  /// With every number in its range: days as near as possible, a wrong hour as 12, a wrong minute as 0.
  AutoCleanConfig normalized() const;

  /// Something not modified since this date counts as stale in a check that started at `start`.
  Date staleBefore(Date start) const;

  static constexpr auto fields() {
    using T = AutoCleanConfig;
    return recordFields(field("isEnabled", &T::isEnabled), field("enabledKinds", &T::enabledKinds),
                        field("staleAfterDays", &T::staleAfterDays), field("checkHour", &T::checkHour),
                        field("checkMinute", &T::checkMinute), field("disposal", &T::disposal),
                        field("excludedWorkingFolders", &T::excludedWorkingFolders));
  }
  /// Reads any object. A missing value is the default; so is a broken one, which also turns cleanup off:
  /// damage must never switch deletion on.
  static std::expected<AutoCleanConfig, JsonError> fromJson(const Json& json);
  bool operator==(const AutoCleanConfig& other) const;
};

/// Whether a stored document is of a later version than this program reads, or doesn't tell.
bool schemaVersionIsNewer(const Json& document);
