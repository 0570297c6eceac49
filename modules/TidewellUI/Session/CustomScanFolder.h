#pragma once

#include <vector>

#include "CleanerCore/Model/ScanLocation.h"
#include "CleanerCore/Model/SkippedItem.h"
#include "TidewellUI/Session/ChosenFolderError.h"

struct ResolvedCustomScanFolder;

/// A folder that the user has added to the scan.
struct CustomScanFolder {
  Uuid id = {};
  std::string displayName = {};
  /// Where it was when it was added, by which it's known in the list.
  std::string fallbackPath = {};
  Data bookmarkData = {};
  Date createdAt = {};

  /// Remembers a folder that things may be cleaned up in.
  static std::expected<CustomScanFolder, ChosenFolderError> of(const Path& folder);
  /// Where it is now, if it's still such a folder.
  std::expected<ResolvedCustomScanFolder, ChosenFolderError> resolve() const;

  static constexpr auto fields() {
    return recordFields(field("id", &CustomScanFolder::id),
                        field("displayName", &CustomScanFolder::displayName),
                        field("fallbackPath", &CustomScanFolder::fallbackPath),
                        field("bookmarkData", &CustomScanFolder::bookmarkData),
                        field("createdAt", &CustomScanFolder::createdAt));
  }
  bool operator==(const CustomScanFolder&) const = default;
};

struct ResolvedCustomScanFolder {
  CustomScanFolder folder = {};
  Path url = {};
  bool bookmarkWasStale = false;  ///< Another folder has taken its place: the user has to add it again.

  /// Each thing in it is offered for a look by hand, but for the way to files of phones and tablets.
  ScanLocation scanLocation() const;

  bool operator==(const ResolvedCustomScanFolder&) const = default;
};

/// What a scan makes of the folders in the list.
struct CustomScanFolderResolution {
  std::vector<ScanLocation> locations = {};
  std::vector<ResolvedCustomScanFolder> resolvedFolders = {};  ///< One for each location.
  std::vector<SkippedItem> skippedItems = {};                  ///< The others.

  /// Asks the disk, so it belongs off the main thread.
  static CustomScanFolderResolution of(const std::vector<CustomScanFolder>& folders);

  /// Another folder lies where the added one was.
  static constexpr FixedReason staleReason = {
      ItemCause::changed, "Custom folder stale bookmark. Remove and add this folder again before cleanup."};
};
