#include "CleanerCore/Scan/SafePathPolicy.h"

#include <algorithm>

#include "CleanerCore/Scan/ProtectedUserData.h"
#include "CleanerCore/SystemData/SystemDataRootState.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/Volume.h"

namespace {

constexpr const char* criticalPaths[] = {
    "/", "/bin", "/boot", "/dev", "/etc", "/home", "/lib", "/lib32", "/lib64", "/libx32", "/media", "/mnt",
    "/proc", "/root", "/run", "/sbin", "/srv", "/sys", "/tmp", "/usr", "/var",
    // Those of the desktop whose folder layout this one follows.
    "/Applications", "/Library", "/System", "/Users", "/Volumes", "/private"};

}  // namespace

Path SafePathPolicy::resolvedPathKey(const Path& path) {
  return files::resolvingLinks(path.standardized());
}

std::set<Path> SafePathPolicy::criticalPathKeys() {
  std::set<Path> keys;
  for (const char* each : criticalPaths) {
    const Path path((std::string(each)));
    keys.insert({path, resolvedPathKey(path)});
  }
  return keys;
}

bool SafePathPolicy::isCritical(const Path& key, const Path& homeKey,
                                const std::set<Path>& criticalPathKeys) {
  return std::ranges::any_of(criticalPathKeys, [&](const Path& place) {
    if (key == place) return true;
    if (place == Path("/") || !place.holds(key)) return false;
    return !place.holds(homeKey) || !homeKey.strictlyHolds(key);
  });
}

bool SafePathPolicy::isAcceptableRoot(const Path& folder, const Path& homeKey,
                                      const std::set<Path>& criticalPathKeys) {
  if (!folderExists(folder) || isProtectedUserDataPath(folder)) return false;
  if (SystemDataPaths::rootState(folder, {})) return false;

  Path key = resolvedPathKey(folder), home = homeKey;
  std::set<Path> critical = criticalPathKeys;
  const auto volume = Volume::holding(key);
  if (volume && !volume->isCaseSensitive) {
    key = standardizedLowercasedPath(key);
    home = standardizedLowercasedPath(home);
    critical.clear();
    for (const Path& place : criticalPathKeys) critical.insert(standardizedLowercasedPath(place));
  }
  const auto isInside = [&](const Path& place) { return key.strictlyHolds(place); };
  return !key.holds(home) && !isCritical(key, home, critical) && std::ranges::none_of(critical, isInside);
}

std::expected<void, CleaningError> SafePathPolicy::validateCustomRoot(const Path& folder, const Path& home) {
  if (isAcceptableRoot(folder, resolvedPathKey(home), criticalPathKeys())) return {};
  return std::unexpected(CleaningError{CleaningError::pathNotAllowed, resolvedPathKey(folder)});
}
