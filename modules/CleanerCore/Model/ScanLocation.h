#pragma once

#include <cstdint>
#include <set>

#include "CleanerCore/Model/AppCacheContext.h"
#include "CleanerCore/Model/CleanupCategory.h"
#include "CleanerCore/Model/CleanupSafety.h"

enum class ScanDepth {
  immediateChildren,  ///< Each item directly inside the root may become a candidate.
  directoryItself,    ///< The root is the item; a scan never offers one.
};
constexpr auto enumNames(ScanDepth) {
  return caseNames("immediateChildren", "directoryItself");
}

/// A folder for a scan to look into, with the rules by which the things inside are offered.
///
///     auto logs = ScanLocation::make({.rootURL = home / "Library/Logs",
///                                     .category = CleanupCategory::userLogs,
///                                     .safety = CleanupSafety::safe});
struct ScanLocation {
  /// More than any item of a real home holds. For a walk that must come to an end all the same.
  static constexpr std::int64_t mostInventoryItems = 5'000'000;

  Path rootURL = {};
  CleanupCategory category = {};
  std::string displayName = {};
  ScanDepth depth = ScanDepth::immediateChildren;
  bool isSelectedByDefault = false;
  CleanupSafety safety = CleanupSafety::manualReview;
  /// Seconds. What is or holds anything younger isn't offered; 0 turns the test off.
  double minimumModificationAge = 0;
  bool includesHiddenFiles = false;
  bool includesPackageDescendants = false;
  std::optional<AppCacheContext> appCacheContext = {};  ///< For every candidate found here.
  /// Seconds. With `isSelectedByDefault`, only what is at least this old starts out selected; with 0
  /// everything does.
  double preselectionMinimumAge = 0;
  /// Names that are passed over, in lower case; "*" in them stands for any text.
  std::set<std::string> excludedChildNames = {};
  /// How many items are walked below one candidate at most; absent leaves it to the scanner.
  std::optional<std::int64_t> maximumInventoryItems = {};
  /// If there are any, only regular files with one of these extensions count; in lower case, without dot. A
  /// name without one has an empty one.
  std::set<std::string> includedChildPathExtensions = {};
  /// If there are any, only items with these very names count.
  std::set<std::string> includedChildNames = {};
  /// A program was running that has these things open.
  bool isInUse = false;
  /// People may work here: what is or holds a repository is theirs, and protected.
  bool protectsRepositories = false;

  /// A location with these fields: the path is standardized, the sets are put in lower case, ages are 0
  /// or more, a limit is 1 or more. Without a name it's called as its folder is.
  static ScanLocation make(ScanLocation fields);

  static constexpr auto fields() {
    return recordFields(
        field("rootURL", &ScanLocation::rootURL), field("category", &ScanLocation::category),
        field("displayName", &ScanLocation::displayName), field("depth", &ScanLocation::depth),
        field("isSelectedByDefault", &ScanLocation::isSelectedByDefault),
        field("safety", &ScanLocation::safety),
        field("minimumModificationAge", &ScanLocation::minimumModificationAge),
        field("includesHiddenFiles", &ScanLocation::includesHiddenFiles),
        field("includesPackageDescendants", &ScanLocation::includesPackageDescendants),
        field("appCacheContext", &ScanLocation::appCacheContext),
        fieldOrDefault("preselectionMinimumAge", &ScanLocation::preselectionMinimumAge),
        fieldOrDefault("excludedChildNames", &ScanLocation::excludedChildNames),
        field("maximumInventoryItems", &ScanLocation::maximumInventoryItems),
        fieldOrDefault("includedChildPathExtensions", &ScanLocation::includedChildPathExtensions),
        fieldOrDefault("includedChildNames", &ScanLocation::includedChildNames),
        fieldOrDefault("isInUse", &ScanLocation::isInUse),
        fieldOrDefault("protectsRepositories", &ScanLocation::protectsRepositories));
  }
  /// Root, name and minimum age are read as they were stored.
  static std::expected<ScanLocation, JsonError> fromJson(const Json& json);
  bool operator==(const ScanLocation&) const = default;
};

/// Whether the item at `path` passes as a file when only those with certain extensions count: it must be
/// a regular file, no link. Without extensions everything passes.
bool includedExtensionChildIsRegularFile(const Path& path, const std::set<std::string>& includedExtensions);
