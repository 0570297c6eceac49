#include "AutoClean/DerivedDataFinder.h"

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

}  // namespace

std::optional<std::set<Path>> DerivedDataFinder::projects() {
  std::set<Path> projects;
  const auto location = derivedData();
  if (!location) return projects;
  auto walk = FolderWalk::of(location->rootURL, {.isShallow = true});
  if (!walk) return std::nullopt;
  for (const FolderWalk::Entry& entry : *walk)
    if (entry.status().isFolder()) projects.insert(entry.path());
  return projects;
}

AutoCleanSearch DerivedDataFinder::search(Date staleBefore, const ExcludedFolders& excluded) {
  AutoCleanSearch search;
  const auto found = projects();
  if (!found) search.addSkips(AutoCleanSkipReason::couldNotMeasure, 1);
  for (const Path& project : found.value_or(std::set<Path>())) {
    if (excluded.touch(project)) {
      search.addSkips(AutoCleanSkipReason::excludedByUser, 1);
    } else {
      const ScanLocation location = AutoCleanTarget::locationFor(kind, project.parent());
      search.record(AutoCleanTarget::of(project, kind, location, staleBefore));
    }
  }
  return search;
}

bool DerivedDataFinder::stillQualifies(const AutoCleanTarget& target, const ExcludedFolders& excluded,
                                       Date staleBefore) {
  const auto location = derivedData();
  return target.kind == kind && !excluded.touch(target.candidate.url) && location == target.location
         && target.candidate.url.parent() == location->rootURL
         && AutoCleanTarget::of(target.candidate.url, kind, *location, staleBefore) == target;
}
