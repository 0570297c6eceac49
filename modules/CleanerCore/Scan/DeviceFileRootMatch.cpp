#include "CleanerCore/Scan/DeviceFileRootMatch.h"

#include "CleanerCore/Safety/ProtectedUserData.h"
#include "CleanerCore/Scan/DeviceFileResolution.h"

namespace {

/// The way to a folder of device files from a home folder, in lower case and between separators.
struct Way {
  std::string names;
  CleanupCategory category;
};

std::vector<Way> waysToDeviceFiles() {
  std::vector<Way> ways;
  for (const auto& [url, category] : DeviceFileResolution::roots(Path("/")))
    ways.push_back({standardizedLowercasedPath(url).bytes() + "/", category});
  return ways;
}

}  // namespace

std::optional<DeviceFileRootMatch> DeviceFileRootMatch::match(const Path& url) {
  static const auto& ways = *new std::vector<Way>(waysToDeviceFiles());
  const std::string place = standardizedLowercasedPath(url).bytes() + "/";
  for (const auto& [names, category] : ways)
    if (const size_t at = place.find(names); at != place.npos)
      return DeviceFileRootMatch{category, at + names.size() == place.size()};
  return std::nullopt;
}

std::optional<Path> DeviceFileRootMatch::rootURL(const Path& url) {
  Path place = url.standardized();
  auto found = match(place);
  while (found && !found->isRootItself) found = match(place = place.parent());
  return found ? std::optional(std::move(place)) : std::nullopt;
}

bool DeviceFileRootMatch::isDeviceFileCandidate(const CleanupCandidate& candidate) {
  return isDeviceFileCategory(candidate.category) || isInsideDeviceFileRoot(candidate.url);
}
