/*
 * Picks candidates out of a scan report, sorts them into groups and sums them up. The filter
 * yields pointers into the report's own list, largest first, and the functions for totals, bounds
 * and choices take such lists, so the report's list must stay unchanged while they are in use.
 * Sums saturate instead of overflowing.
 */
#include "TidewellUI/Check/MacCheckCandidates.h"

#include <algorithm>
#include <unordered_set>

#include "CleanerCore/Safety/ProtectedUserData.h"

namespace {

constexpr double secondsPerDay = 86'400;

/// Simulated devices hold data of their own, which nothing brings back.
bool isInSimulatedDevice(const Path& url) {
  // The slash at the end lets the devices folder itself match as well as what lies in it, and
  // lower case makes the spelling irrelevant.
  const std::string place = standardizedLowercasedPath(url).bytes() + "/";
  return place.contains("/library/developer/coresimulator/devices/");
}

/// Looks through the folders above a place, instead of comparing each place with each root.
class ScannedRoots {
 public:
  explicit ScannedRoots(const std::vector<Path>& roots) {
    for (const Path& root : roots) roots_.insert(root.standardized());
  }

  // Climbs from the place itself: with the root /a/b, /a/b/c/d is covered after two steps, while
  // /a/bc climbs to the top and is not.
  bool cover(const Path& url) const {
    Path place = url.standardized();
    while (!roots_.contains(place)) {
      Path parent = place.parent();
      // The topmost folder is its own parent, and without this check the loop would not end there.
      if (parent == place) return false;
      place = std::move(parent);
    }
    return true;
  }

 private:
  std::unordered_set<Path> roots_;
};

}  // namespace

std::optional<MacCheckBundle> checkBundle(const CleanupCandidate& candidate) {
  switch (candidate.category) {
    case CleanupCategory::userCaches:
    case CleanupCategory::userLogs:
      return MacCheckBundle::cachesAndLogs;
    case CleanupCategory::xcodeDerivedData:
    case CleanupCategory::packageManagerCaches:
      return MacCheckBundle::developerCaches;
    case CleanupCategory::simulatorCaches:
      return isInSimulatedDevice(candidate.url) ? MacCheckBundle::otherDeveloperFiles
                                                : MacCheckBundle::developerCaches;
    case CleanupCategory::appContainerCaches:
    case CleanupCategory::groupContainerCaches:
      return MacCheckBundle::appCaches;
    case CleanupCategory::xcodeDeviceSupport:
    case CleanupCategory::developerToolCaches:
    case CleanupCategory::buildArchives:
      return MacCheckBundle::otherDeveloperFiles;
    // Custom folders and device files are picked by category instead, so they never count towards
    // a group.
    case CleanupCategory::appSandboxCaches:
    case CleanupCategory::temporaryFiles:
    case CleanupCategory::customFolder:
    case CleanupCategory::deviceBackups:
    case CleanupCategory::deviceSoftwareUpdates:
      return std::nullopt;
  }
  return std::nullopt;
}

MacCheckCandidates checkCandidates(const ScanReport& report,
                                   const std::function<bool(const CleanupCandidate&)>& belongs) {
  MacCheckCandidates found;
  for (const CleanupCandidate& candidate : report.candidates)
    if (belongs(candidate)) found.push_back(&candidate);
  // The sort is not stable, so without the ids candidates of equal size would have no fixed order.
  std::ranges::sort(found, [](const CleanupCandidate* left, const CleanupCandidate* right) {
    if (left->sizeBytes != right->sizeBytes) return left->sizeBytes > right->sizeBytes;
    return left->id < right->id;
  });
  return found;
}

MacCheckCandidates checkCandidates(const ScanReport& report, CleanupCategory category) {
  return checkCandidates(report,
                         [=](const CleanupCandidate& candidate) { return candidate.category == category; });
}

std::int64_t totalBytes(const MacCheckCandidates& candidates) {
  return saturatingTotal(candidates, [](const CleanupCandidate* each) { return each->sizeBytes; });
}

MacCheckBound checkBound(const MacCheckCandidates& candidates, const ScanReport& report) {
  const ScannedRoots roots(report.scannedRoots);
  // An empty list is exact after a completed scan, as there is nothing in it that could be unread.
  const bool isWhole =
      report.hasCompletedScan && std::ranges::all_of(candidates, [&](const CleanupCandidate* each) {
        return !each->hasUnreadContent && roots.cover(each->url);
      });
  return isWhole ? MacCheckBound::exact : MacCheckBound::lowerBound;
}

MacCheckChoice MacCheckChoice::of(const MacCheckCandidates& candidates,
                                  const std::set<std::string>& selectedIDs, const ScanReport& report) {
  // Three candidates of 5, 3 and 2 bytes with the first and last chosen give 7 bytes and a partial
  // selection. Just the chosen ones can make the sum a lower bound.
  MacCheckChoice choice;
  size_t count = 0;
  for (const CleanupCandidate* candidate : candidates) {
    if (!selectedIDs.contains(candidate->id)) continue;
    ++count;
    choice.bytes = saturatingSum(choice.bytes, candidate->sizeBytes);
    choice.isLowerBound |= report.isSizeLowerBound(*candidate);
  }
  // Without this check an empty list would count as wholly chosen, since 0 equals its size.
  if (count > 0)
    choice.selection = count == candidates.size() ? MacCheckRowSelection::all : MacCheckRowSelection::some;
  return choice;
}

bool hasChangedToday(const CleanupCandidate& candidate, Date scannedAt) {
  // A date after the scan gives a negative difference and counts too; a missing date doesn't, nor
  // does a change exactly 86,400 seconds before.
  return candidate.lastModified && scannedAt - *candidate.lastModified < secondsPerDay;
}

bool isInUse(const CleanupCandidate& candidate) {
  const auto& app = candidate.appCacheContext;
  return candidate.isInUse || (app && app->runningState == AppCacheRunningState::running);
}
