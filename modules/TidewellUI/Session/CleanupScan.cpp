/*
 * Collects the places to look at, has `runtime` scan them and refines the report. The full scan
 * resolves the user's own folders, opens access, scans, adds what is known of apps, drops what is
 * listed twice and sorts out which reasons for skipping are worth telling. The look at app caches
 * alone and the new look at single places take shorter ways through the same helpers. Nothing is
 * kept between calls: the request and the runtime come in as parameters, and the results go back
 * by value with the scope, where there is one, for cleaning up later.
 */
#include "TidewellUI/Session/CleanupScan.h"

#include <algorithm>

#include "CleanerCore/Model/AppCacheContextEnricher.h"
#include "CleanerCore/Safety/ChildRules.h"
#include "CleanerCore/Safety/StoragePlaces.h"
#include "CleanerCore/Scan/DeviceFileResolution.h"
#include "TidewellUI/Session/ScopedFolderAccess.h"
#include "foundation/SilentFolders.h"

namespace {

// The fold over the comma appends the lists from left to right. Duplicates stay, so callers have
// to deal with them.
template <class Element, class... More>
std::vector<Element> joined(std::vector<Element> first, const More&... more) {
  (first.insert(first.end(), more.begin(), more.end()), ...);
  return first;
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

/// Folders that people add can lie in each other. What lies in a thing that is offered goes with it, and
/// counts once.
std::vector<CleanupCandidate> eachOnce(std::vector<CleanupCandidate> candidates,
                                       const std::vector<ScanLocation>& locations) {
  for (const ScanLocation& location : locations) {
    // `scanAgain` hands in locations of other categories too, and those are left alone.
    if (location.category != CleanupCategory::customFolder) continue;
    // Say `/a` and `/a/b/c` were both added. The first offers `/a/b`, which holds the second root,
    // so `/a/b/c/d` from the second is dropped and `/a/b` stays.
    const Path& root = location.rootURL;
    if (std::ranges::any_of(candidates, [&](const auto& each) { return each.url.holds(root); }))
      std::erase_if(candidates, [&](const auto& each) { return root.strictlyHolds(each.url); });
  }
  return candidates;
}

// Descriptions are optional for whoever looks them up: a backup that can't be read gets no entry,
// and a cancelled task ends the loop with those read so far.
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

/// Folders of phones and tablets that are there but closed. The locations of a scan don't tell.
std::vector<SkippedItem> closedDeviceFolders(const CleanupScanRequest& request) {
  if (request.scope != ScanScope::full) return {};
  return DeviceFileResolution::resolve(request.home()).skippedItems;
}

/// Nobody misses a place that only some people's programs make, or that another system has.
bool isMissingUsualPlace(const SkippedItem& item, const std::vector<ScanLocation>& usual) {
  return item.cause == ItemCause::missing
         && std::ranges::find(usual, item.url, &ScanLocation::rootURL) != usual.end();
}

/// The caches of other apps within a scan of everything.
struct AppCachePlaces {
  MacAppCacheLookState state = MacAppCacheLookState::notLooked;
  AppContainerCacheResolution containers = {};

  // There are three outcomes: `notLooked` when the request leaves the caches out, `couldNotLook`
  // when the containers are fully blocked, and otherwise `looked`, which `stateAfter` can still
  // take back. The first two carry no locations, so the scan gets none from here.
  static AppCachePlaces of(const CleanupScanRequest& request) {
    if (!request.includesAppCaches) return {};
    auto containers = StorageProfiles::appContainerCacheResolution(request.home());
    if (containers.isFullyBlocked()) return {MacAppCacheLookState::couldNotLook};
    return {MacAppCacheLookState::looked, std::move(containers)};
  }

  // Containers that could be resolved may still turn out unreadable, which only the finished
  // report shows. The other two states pass through unchanged.
  MacAppCacheLookState stateAfter(const ScanReport& found) const {
    const bool isUnread = state == MacAppCacheLookState::looked && containers.couldNotLook(found);
    return isUnread ? MacAppCacheLookState::couldNotLook : state;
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
  // The last progress is kept so that `news` can tell of another place without resetting the rest
  // of what was reported.
  StorageScanProgress progress;
  const auto tell = [&](const StorageScanProgress& now) {
    progress = now;
    if (onProgress) onProgress(now);
  };
  const WaitingNews news([&](const std::optional<Path>& place) {
    progress.currentURL = place;
    tell(progress);
  });
  auto custom = CustomScanFolderResolution::of(request.customFolders);
  // Stays until the function returns, so that it covers the scan as well as the reading of backup
  // descriptions. What it was refused joins the skipped items below.
  const ScopedFolderAccess access(custom.resolvedFolders, request.homeAccess);
  const auto usual = StorageProfiles::defaultLocations(request.scope, request.home());
  const AppCachePlaces appCaches = AppCachePlaces::of(request);

  // They remember the folders that the scan is about to see.
  CleanupScope scope(joined(usual, custom.locations));
  // Kept apart from `scope` until the report shows whether the containers could be read. Otherwise
  // the scope for cleaning up would take in places that nobody has seen.
  const CleanupScope appCacheScope(appCaches.containers.locations);

  const ScanReport found =
      runtime.scan(joined(usual, appCaches.containers.locations, custom.locations), tell);
  auto candidates = eachOnce(withAppContext(found.candidates, runtime), custom.locations);
  auto skipped = joined(found.skippedItems, custom.skippedItems, closedDeviceFolders(request),
                        appCaches.containers.skippedItems, access.refused());

  // A missing folder that the user added keeps its reason, unless one of the usual locations has
  // the same root.
  std::erase_if(skipped, [&](const SkippedItem& item) { return isMissingUsualPlace(item, usual); });
  const MacAppCacheLookState lookState = appCaches.stateAfter(found);
  if (lookState == MacAppCacheLookState::looked) {
    scope = scope.widened(appCacheScope);
  } else {
    // The state already says that the caches couldn't be read, so reasons for their single places
    // would only repeat it. When there was no look or a full block, `containers` is empty and
    // nothing is removed here.
    std::erase_if(skipped, [&](const SkippedItem& item) { return appCaches.concerns(item); });
  }

  // Comes after `eachOnce`, so dropped candidates cost no reading, and before the return, which
  // moves the candidates away.
  auto descriptions = describeDeviceBackups(candidates);
  return {.report = found.replacingCandidates(std::move(candidates), std::move(skipped)),
          .scope = std::move(scope),
          .customFolders = std::move(custom.resolvedFolders),
          .appCacheLookState = lookState,
          .deviceBackupDescriptions = std::move(descriptions)};
}

std::optional<AppCacheLookResult> AppCacheLookResult::of(const CleanupScanRequest& request,
                                                         const TidewellRuntimeDependencies& runtime) {
  const ScopedFolderAccess access({}, request.homeAccess);
  const auto containers = StorageProfiles::appContainerCacheResolution(request.home());
  // Nothing comes back in two cases: the containers are blocked from the start, or the report
  // shows afterwards that they couldn't be read. An empty report therefore means that there was a
  // look.
  if (containers.isFullyBlocked()) return std::nullopt;

  CleanupScope scope(containers.locations);
  const ScanReport found = runtime.scan(containers.locations, {});
  if (containers.couldNotLook(found)) return std::nullopt;

  return AppCacheLookResult{.report = found.replacingCandidates(
                                withAppContext(found.candidates, runtime),
                                joined(found.skippedItems, containers.skippedItems, access.refused())),
                            .scope = std::move(scope),
                            .didReadAnyLocation = containers.overlapsScannedRoots(found)};
}

// Narrows each location of the scope to those children that lead to one of the places, then scans
// only these. A location that none of the places leads into is left out.
ScanReport scanAgain(const std::vector<Path>& places, const CleanupScope& scope,
                     const TidewellRuntimeDependencies& runtime) {
  std::vector<ScanLocation> locations;
  for (ScanLocation location : scope.locations()) {
    // The rules have to be taken while the location still has its own included names, as the next
    // line clears them to make room for the narrowed list.
    const ChildRules rules(location);  // Many locations lie in one folder, each with names of its own.
    location.includedChildNames.clear();
    for (const Path& place : places) {
      // For the root `/r` and the place `/r/a/b`, `way` is `a/b` and `name` is `a`, so `/r/a` is
      // looked at as a whole. A place outside the root gives an empty name and is passed over.
      const std::string_view way = location.rootURL.relativeName(place).value_or("");
      const std::string name(way.substr(0, way.find('/')));
      // The insertion comes last, so only admitted names get in. Two places below the same child
      // add it once, and it's checked for being open once.
      if (name.empty() || !rules.admitName(name) || !location.includedChildNames.insert(name).second)
        continue;
      // The mark belongs to the location, not to the child: if `a` is open and `b` isn't, neither
      // is chosen from the start.
      location.isInUse |= StoragePlaces::isOpenNow(location.rootURL / name);
    }
    // This can only take the default choice away. A location that wasn't selected before doesn't
    // become so.
    location.isSelectedByDefault &= !location.isInUse;
    if (!location.includedChildNames.empty()) locations.push_back(std::move(location));
  }
  if (locations.empty()) return {};
  const ScanReport found = runtime.scan(locations, {});
  return found.replacingCandidates(eachOnce(withAppContext(found.candidates, runtime), locations));
}
