#include "TidewellUI/Session/TidewellRuntimeDependencies.h"

#include "foundation/RunningProcess.h"

namespace {

std::vector<AppCacheRunningApplicationIdentity> runningApplicationIdentities() {
  std::vector<AppCacheRunningApplicationIdentity> identities;
  for (const RunningApplication& application : RunningApplication::all())
    identities.push_back(AppCacheRunningApplicationIdentity::make({.displayName = application.name,
                                                                   .bundleIdentifier = application.identifier,
                                                                   .processIdentifier = application.processId,
                                                                   .isUserVisible = true}));
  return identities;
}

}  // namespace

TidewellRuntimeDependencies TidewellRuntimeDependencies::live() {
  return {
      .scan =
          [](const auto& locations, const auto& onProgress) {
            return StorageScanner().scan(locations, Date::now(), onProgress);
          },
      .cleanup =
          [](const auto& candidates, const auto& scope, CleaningMode mode, const auto& reasonToStay) {
            return CleaningService().clean(candidates, scope, mode, reasonToStay);
          },
      .restore = TrashRestoreService::restore,
      .runningApplications = runningApplicationIdentities,
  };
}
