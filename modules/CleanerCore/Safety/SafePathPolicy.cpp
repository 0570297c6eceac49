#include "CleanerCore/Safety/SafePathPolicy.h"

#include <algorithm>

#include "CleanerCore/Safety/ProtectedUserData.h"
#include "CleanerCore/Safety/StoragePlaces.h"
#include "CleanerCore/Safety/SystemDataRootState.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/Volume.h"

namespace {

constexpr const char* criticalPaths[] = {
    "/", "/bin", "/boot", "/dev", "/etc", "/home", "/lib", "/lib32", "/lib64", "/libx32", "/media", "/mnt",
    "/proc", "/root", "/run", "/sbin", "/srv", "/sys", "/tmp", "/usr", "/var",
    // Those of the desktop whose folder layout this one follows.
    "/Applications", "/Library", "/System", "/Users", "/Volumes", "/private"};

/// Those of them below which people's further disks are mounted.
constexpr const char* placesOfDisks[] = {"/media", "/mnt", "/run/media"};

std::unexpected<CleaningError> refusal(CleaningError::Kind kind, const Path& path) {
  return std::unexpected(CleaningError{kind, path});
}

/// Where the system doesn't say, the letter case of names counts.
bool isCaseSensitiveAt(const Path& key) {
  const auto volume = Volume::holding(key);
  return !volume || volume->isCaseSensitive;
}

/// The form in which paths on a volume are compared.
Path comparable(const Path& path, bool isCaseSensitive) {
  return isCaseSensitive ? path : standardizedLowercasedPath(path);
}
std::set<Path> comparable(const std::set<Path>& paths, bool isCaseSensitive) {
  if (isCaseSensitive) return paths;
  std::set<Path> result;
  for (const Path& path : paths) result.insert(standardizedLowercasedPath(path));
  return result;
}

/// Whether `key` is or lies in a critical place ("/" holds only itself here). What lies strictly inside the
/// user's home doesn't, wherever that home is.
bool isCritical(const Path& key, const Path& homeKey, const std::set<Path>& criticalPathKeys) {
  return std::ranges::any_of(criticalPathKeys, [&](const Path& place) {
    if (key == place) return true;
    if (place == Path("/") || !place.holds(key)) return false;
    return !place.holds(homeKey) || !homeKey.strictlyHolds(key);
  });
}

/// Whether `key` is or lies in the desktop's cache folder or one for people's files, moved to a further disk
/// as people with a small one do. It's the user's own as much as the home, though it lies in a critical
/// place.
bool isInMovedFolder(const Path& key, const Path& homeKey) {
  if (!SafePathPolicy::isOnFurtherDisk(key)) return false;
  const HostFolders host(homeKey);
  const auto isIn = [&](const Path& folder) {
    if (!folder.holds(key) || !SafePathPolicy::isOnFurtherDisk(folder)) return false;
    const auto status = FileStatus::of(folder);
    return status && status->isFolder() && status->isOwn();
  };
  return isIn(host.desktopCaches())
         || std::ranges::any_of(allCases<UserFolder>(), [&](UserFolder each) { return isIn(host[each]); });
}

/// Whether all that the location admits are logs that lie directly in the home folder.
bool admitsOnlyLogsInHome(const ScanLocation& location, const Path& homeKey) {
  return location.rootURL.standardized() == homeKey && !location.includedChildNames.empty()
         && std::ranges::all_of(location.includedChildNames, StoragePlaces::isLogInHome)
         && !location.includedChildPathExtensions.empty();  // Without them, folders would count, too.
}

std::vector<Path> rootsOf(const std::vector<ScanLocation>& locations) {
  std::vector<Path> roots;
  for (const ScanLocation& location : locations) roots.push_back(location.rootURL);
  return roots;
}

}  // namespace

SafePathPolicy::SafePathPolicy(const std::vector<Path>& roots, const Path& home) {
  const Path homeKey = resolvedPathKey(home);
  const std::set<Path> critical = criticalPathKeys();
  for (const Path& root : roots) {
    if (!isAcceptableRoot(root, homeKey, critical)) continue;
    const Path key = resolvedPathKey(root);
    const bool isCaseSensitive = isCaseSensitiveAt(key);
    allowedRoots_.push_back({comparable(root.standardized(), isCaseSensitive),
                             comparable(key, isCaseSensitive), isCaseSensitive});
  }
  isHomeCaseSensitive_ = isCaseSensitiveAt(homeKey);
  homeKey_ = comparable(homeKey, isHomeCaseSensitive_);
  criticalPathKeys_ = comparable(critical, isHomeCaseSensitive_);
}

SafePathPolicy::SafePathPolicy(const std::vector<ScanLocation>& locations)
    : SafePathPolicy(rootsOf(locations)) {
  const Path home = HostFolders().home();
  for (const ScanLocation& location : locations)
    if (admitsOnlyLogsInHome(location, home))
      for (const std::string& name : location.includedChildNames) allowedLogsInHome_.insert(home / name);
}

std::expected<HeldItem, CleaningError> SafePathPolicy::validate(const Path& path) const {
  auto item = HeldItem::at(path);
  const auto status = item ? item->status() : std::unexpected(item.error());
  // Where no link is on the way, a path leads to itself.
  const Path key = status && !status->isLink() ? item->path() : resolvedPathKey(path);
  if (isProtectedUserDataPath(path)) return refusal(CleaningError::protectedUserData, key);
  if (const auto checked = checkPlace(path, key); !checked) return std::unexpected(checked.error());
  if (!status) return std::unexpected(CleaningError::ofStep(status.error()));
  if (status->isLink()) return refusal(CleaningError::symbolicLink, item->path());
  return *std::move(item);
}

std::expected<HeldPlace, CleaningError> SafePathPolicy::validateRestoreDestination(const Path& path) const {
  auto place = HeldPlace::at(path);
  const Path key = place ? place->path() : resolvedPathKey(path);
  if (const auto checked = checkPlace(path, key); !checked) return std::unexpected(checked.error());
  if (place) return *std::move(place);
  if (place.error().isMissing())
    return refusal(CleaningError::unreadableAttributes, path.standardized().parent());
  return std::unexpected(CleaningError::ofStep(place.error()));
}

std::expected<void, CleaningError> SafePathPolicy::checkPlace(const Path& path, const Path& key) const {
  const Path place = comparable(key, isHomeCaseSensitive_);
  const bool isCriticalPlace =
      isCritical(place, homeKey_, criticalPathKeys_) && !isInMovedFolder(key, homeKey_);
  if (place.holds(homeKey_) || isCriticalPlace) return refusal(CleaningError::criticalPath, key);
  if (key == path.standardized() && allowedLogsInHome_.contains(key)) return {};
  for (const AllowedRoot& root : allowedRoots_) {
    if (!root.key.strictlyHolds(comparable(key, root.isCaseSensitive))) continue;
    // Reached by another way than the root, something else could lie there the next moment.
    if (!root.path.holds(comparable(path.standardized(), root.isCaseSensitive))) break;
    if (trashes_.touch(key)) return refusal(CleaningError::protectedUserData, key);
    return {};
  }
  return refusal(CleaningError::pathNotAllowed, key);
}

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

bool SafePathPolicy::isOnFurtherDisk(const Path& key) {
  return std::ranges::any_of(placesOfDisks,
                             [&](const char* place) { return Path(place).strictlyHolds(key); });
}

bool SafePathPolicy::isAcceptableRoot(const Path& folder, const Path& homeKey,
                                      const std::set<Path>& criticalPathKeys) {
  if (!folderExists(folder) || isProtectedUserDataPath(folder)) return false;
  if (SystemDataPaths::rootState(folder, {}) || TrashPlaces().hold(folder)) return false;

  const bool isCaseSensitive = isCaseSensitiveAt(folder);
  const Path place = resolvedPathKey(folder), key = comparable(place, isCaseSensitive);
  const Path home = comparable(homeKey, isCaseSensitive);
  const std::set<Path> critical = comparable(criticalPathKeys, isCaseSensitive);
  const auto isInside = [&](const Path& each) { return key.strictlyHolds(each); };
  if (key.holds(home) || std::ranges::any_of(critical, isInside)) return false;
  return !isCritical(key, home, critical) || isInMovedFolder(place, homeKey);
}

bool SafePathPolicy::isAcceptableRoot(const ScanLocation& location, const Path& homeKey,
                                      const std::set<Path>& criticalPathKeys) {
  return admitsOnlyLogsInHome(location, homeKey)
         || isAcceptableRoot(location.rootURL, homeKey, criticalPathKeys);
}

std::expected<void, CleaningError> SafePathPolicy::validateCustomRoot(const Path& folder, const Path& home) {
  if (isAcceptableRoot(folder, resolvedPathKey(home), criticalPathKeys())) return {};
  return refusal(CleaningError::pathNotAllowed, resolvedPathKey(folder));
}
