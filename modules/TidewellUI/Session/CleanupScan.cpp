#include "TidewellUI/Session/CleanupScan.h"

#include <algorithm>

#include "CleanerCore/Model/AppCacheContextEnricher.h"
#include "CleanerCore/Scan/DeviceFileResolution.h"
#include "TidewellUI/Session/ScopedFolderAccess.h"

namespace {

template <class Element>
void append(std::vector<Element>& elements, const std::vector<Element>& more) {
  elements.insert(elements.end(), more.begin(), more.end());
}

/// The candidates, those from containers of apps with what is known of the app. Running apps are only asked
/// for when there are any.
std::vector<CleanupCandidate> withAppContext(std::vector<CleanupCandidate> candidates,
                                             const TidewellRuntimeDependencies& runtime) {
  const auto hasContext = [](const CleanupCandidate& candidate) {
    return candidate.appCacheContext.has_value();
  };
  if (std::ranges::none_of(candidates, hasContext)) return candidates;
  return AppCacheContextEnricher::enrich(std::move(candidates), runtime.runningApplications());
}

std::map<std::string, DeviceBackupDescription> describeDeviceBackups(
    const std::vector<CleanupCandidate>& candidates) {
  std::map<std::string, DeviceBackupDescription> descriptions;
  for (const CleanupCandidate& candidate : candidates) {
    if (candidate.category != CleanupCategory::deviceBackups) continue;
    if (Task::isCancelled()) break;
    if (auto description = DeviceBackupDescription::read(candidate.url))
      descriptions.emplace(candidate.id, *std::move(description));
  }
  return descriptions;
}

/// The caches of other apps within a scan of everything.
struct AppCachePlaces {
  AppContainerCacheResolution containers = {};
  MacAppCacheLookState state = MacAppCacheLookState::notLooked;

  static AppCachePlaces of(const CleanupScanRequest& request) {
    if (!request.includesAppCaches) return {};
    auto containers = StorageProfiles::appContainerCacheResolution(request.home());
    if (containers.isFullyBlocked()) return {.state = MacAppCacheLookState::couldNotLook};
    return {std::move(containers), MacAppCacheLookState::looked};
  }

  /// Whether `item` tells about these places.
  bool concerns(const SkippedItem& item) const {
    return std::ranges::find(containers.skippedItems, item) != containers.skippedItems.end()
           || std::ranges::find(containers.locations, item.url, &ScanLocation::rootURL)
                  != containers.locations.end();
  }
};

}  // namespace

CleanupScanResult CleanupScanResult::of(const CleanupScanRequest& request,
                                        const TidewellRuntimeDependencies& runtime,
                                        const StorageScanner::ProgressHandler& onProgress) {
  auto custom = CustomScanFolderResolution::of(request.customFolders);
  const ScopedFolderAccess access(custom.resolvedFolders, request.homeAccess);
  const AppCachePlaces appCaches = AppCachePlaces::of(request);

  std::vector<ScanLocation> locations = StorageProfiles::defaultLocations(request.scope, request.home());
  std::vector<ScanLocation> ownLocations = locations;
  append(ownLocations, custom.locations);
  append(locations, appCaches.containers.locations);
  append(locations, custom.locations);

  std::vector<SkippedItem> skippedBefore = std::move(custom.skippedItems);
  if (request.scope == ScanScope::full)
    append(skippedBefore, DeviceFileResolution::resolve(request.home()).skippedItems);
  append(skippedBefore, appCaches.containers.skippedItems);
  append(skippedBefore, access.refused());

  // Both are made before the scan: they remember the folders that it's about to see.
  const CleanupScope ownScope(std::move(ownLocations));
  const CleanupScope appCacheScope(appCaches.containers.locations);

  const ScanReport found = runtime.scan(locations, onProgress);
  std::vector<CleanupCandidate> candidates = withAppContext(found.candidates, runtime);
  std::vector<SkippedItem> skipped = found.skippedItems;
  append(skipped, skippedBefore);

  CleanupScanResult result = {.scope = ownScope,
                              .customFolders = std::move(custom.resolvedFolders),
                              .appCacheLookState = appCaches.state,
                              .deviceBackupDescriptions = describeDeviceBackups(candidates)};
  if (appCaches.state == MacAppCacheLookState::looked && appCaches.containers.couldNotLook(found)) {
    result.appCacheLookState = MacAppCacheLookState::couldNotLook;
    std::erase_if(skipped, [&](const SkippedItem& item) { return appCaches.concerns(item); });
  } else {
    result.scope = ownScope.widened(appCacheScope);
  }
  result.report = found.replacingCandidates(std::move(candidates), std::move(skipped));
  return result;
}

std::optional<AppCacheLookResult> AppCacheLookResult::of(const CleanupScanRequest& request,
                                                         const TidewellRuntimeDependencies& runtime) {
  const ScopedFolderAccess access({}, request.homeAccess);
  const auto containers = StorageProfiles::appContainerCacheResolution(request.home());
  if (containers.isFullyBlocked()) return std::nullopt;

  CleanupScope scope(containers.locations);
  const ScanReport found = runtime.scan(containers.locations, {});
  if (containers.couldNotLook(found)) return std::nullopt;

  std::vector<SkippedItem> skipped = found.skippedItems;
  append(skipped, containers.skippedItems);
  append(skipped, access.refused());
  return AppCacheLookResult{
      .report = found.replacingCandidates(withAppContext(found.candidates, runtime), std::move(skipped)),
      .scope = std::move(scope),
      .didReadAnyLocation = containers.overlapsScannedRoots(found)};
}
