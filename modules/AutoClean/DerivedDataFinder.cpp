#include "AutoClean/DerivedDataFinder.h"

#include "AutoClean/PileTally.h"
#include "CleanerCore/Safety/SafePathPolicy.h"
#include "foundation/FolderWalk.h"

namespace {

constexpr auto kind = AutoCleanTargetKind::xcodeDerivedData;

/// Nothing when there is none or nothing may be cleaned up in it.
std::optional<ScanLocation> derivedData() {
  const Path folder = HostFolders().home() / "Library/Developer/Xcode/DerivedData";
  if (!SafePathPolicy::validateCustomRoot(folder)) return std::nullopt;
  return AutoCleanTarget::locationFor(kind, folder);
}

std::expected<AutoCleanTarget, AutoCleanSkipReason> examine(const Path& project, const ScanLocation& location,
                                                            Date staleBefore) {
  return AutoCleanTarget::of(project, PileTally::measure(project), kind, location, staleBefore);
}

}  // namespace

AutoCleanSearch DerivedDataFinder::search(Date staleBefore, const ExcludedFolders& excluded) {
  AutoCleanSearch search;
  const auto location = derivedData();
  if (!location) return search;
  auto walk = FolderWalk::of(location->rootURL, {.isShallow = true});
  if (!walk) {
    search.addSkips(AutoCleanSkipReason::couldNotMeasure, 1);
    return search;
  }
  std::set<Path> projects;
  for (const FolderWalk::Entry& entry : *walk)
    if (entry.status().isFolder()) projects.insert(entry.path());
  for (const Path& project : projects) {
    if (excluded.touch(project)) {
      search.addSkips(AutoCleanSkipReason::excludedByUser, 1);
    } else {
      search.record(examine(project, *location, staleBefore));
    }
  }
  return search;
}

bool DerivedDataFinder::stillQualifies(const AutoCleanTarget& target, const ExcludedFolders& excluded,
                                       Date staleBefore) {
  const auto location = derivedData();
  return target.kind == kind && !excluded.touch(target.candidate.url) && location == target.location
         && target.candidate.url.parent() == location->rootURL
         && examine(target.candidate.url, *location, staleBefore) == target;
}
