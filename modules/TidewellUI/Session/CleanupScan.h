#pragma once

#include <map>

#include "CleanerCore/Scan/DeviceBackupDescription.h"
#include "CleanerCore/Scan/StorageProfiles.h"
#include "TidewellUI/Session/CustomScanFolder.h"
#include "TidewellUI/Session/HomeAccessBookmark.h"
#include "TidewellUI/Session/TidewellRuntimeDependencies.h"
#include "TidewellUI/Wording/MacCheckBundleRow.h"

// What a cleanup session does off the main thread to find things: it knows nothing of the session.

struct CleanupScanRequest {
  Path homeDirectory;
  ScanScope scope = ScanScope::full;
  bool includesAppCaches = true;  ///< Those that lie in the containers of other apps.
  std::vector<CustomScanFolder> customFolders = {};
  std::optional<ResolvedHomeAccessBookmark> homeAccess = {};  ///< Its home wins.

  Path home() const { return homeAccess ? homeAccess->effectiveHomeDirectory : homeDirectory; }
};

struct CleanupScanResult {
  ScanReport report = {};
  CleanupScope scope = {};  ///< For cleaning up what the report offers.
  std::vector<ResolvedCustomScanFolder> customFolders = {};
  MacAppCacheLookState appCacheLookState = MacAppCacheLookState::notLooked;
  std::map<std::string, DeviceBackupDescription> deviceBackupDescriptions = {};  ///< By candidate.

  /// Looks into the usual places and the user's own. What can't be looked into is skipped with a reason.
  static CleanupScanResult of(const CleanupScanRequest& request, const TidewellRuntimeDependencies& runtime,
                              const StorageScanner::ProgressHandler& onProgress);
};

/// Looks anew at what a scan of `scope` lists of these places, or would, by its rules: a thing that lies
/// there itself or holds what does. What a program has open by now isn't chosen from the start. A report that
/// isn't complete says nothing.
ScanReport scanAgain(const std::vector<Path>& places, const CleanupScope& scope,
                     const TidewellRuntimeDependencies& runtime);

/// A look at the caches of other apps alone.
struct AppCacheLookResult {
  ScanReport report = {};
  CleanupScope scope = {};
  bool didReadAnyLocation = false;

  /// Nothing when they can't be read.
  static std::optional<AppCacheLookResult> of(const CleanupScanRequest& request,
                                              const TidewellRuntimeDependencies& runtime);
};
