#pragma once

#include <expected>
#include <set>
#include <vector>

#include "CleanerCore/Model/CleaningError.h"
#include "CleanerCore/Model/ScanLocation.h"
#include "CleanerCore/Safety/TrashPlaces.h"
#include "foundation/HeldItem.h"
#include "foundation/HostFolders.h"

/// Where things may be cleaned up at all. Whatever a list of folders says, the system's own places, other
/// people's homes, the user's home folder as a whole and every Trash stay out of reach.
///
/// A path's key is the place it leads to: two paths to one place have the same.
class SafePathPolicy {
 public:
  /// Lets things be touched inside those of the `roots` that are acceptable.
  explicit SafePathPolicy(const std::vector<Path>& roots, const Path& home = HostFolders().home());
  /// The same for the locations of a scan.
  explicit SafePathPolicy(const std::vector<ScanLocation>& locations);

  /// Takes hold of the item at `path` if it may be moved or removed: it lies strictly inside a root and in
  /// nothing protected, and neither it nor any step of the way to it is a link.
  std::expected<HeldItem, CleaningError> validate(const Path& path) const;

  /// Takes hold of `path` as the place for something that comes back. The folder must be there, and the way
  /// to it as free of links as for `validate`; whether the place is free isn't asked.
  std::expected<HeldPlace, CleaningError> validateRestoreDestination(const Path& path) const;

  static Path resolvedPathKey(const Path& path);

  /// The keys of the system's places and of the folder of all homes. They stay the same while a scan or a
  /// cleanup runs, so ask once.
  static std::set<Path> criticalPathKeys();

  /// Whether `key` lies where people's USB sticks and other further disks are mounted.
  static bool isOnFurtherDisk(const Path& key);

  /// Whether things inside `folder` may be cleaned up: it exists, no step of the way to it is a link, and it
  /// neither lies in nor holds anything that must not be touched.
  static bool isAcceptableRoot(const Path& folder, const Path& homeKey,
                               const std::set<Path>& criticalPathKeys);
  /// The same for the folder of a location. The home folder is one for nothing but the logs of
  /// `StoragePlaces::isLogInHome`: a location that admits anything else there is refused.
  static bool isAcceptableRoot(const ScanLocation& location, const Path& homeKey,
                               const std::set<Path>& criticalPathKeys);

  /// The same for a single folder; refuses with `pathNotAllowed` and the folder's key.
  static std::expected<void, CleaningError> validateCustomRoot(const Path& folder,
                                                               const Path& home = HostFolders().home());

 private:
  struct AllowedRoot {
    Path path;
    Path key;
    bool isCaseSensitive;
  };

  /// Whether `path`, which leads to `key`, lies where things may be touched.
  std::expected<void, CleaningError> checkPlace(const Path& path, const Path& key) const;

  std::vector<AllowedRoot> allowedRoots_;
  std::set<Path> allowedLogsInHome_;
  std::set<Path> criticalPathKeys_;
  Path homeKey_;
  bool isHomeCaseSensitive_;
  TrashPlaces trashes_;
};
