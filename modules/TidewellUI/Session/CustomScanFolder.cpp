/*
 * Turns a folder that the user picked into a record with a bookmark, and finds it again for each
 * scan. Adding checks the folder before it makes the bookmark. Resolving follows the bookmark and
 * applies the policy again to the place it finds, which may differ from the recorded path. For a
 * scan, each record then becomes either a location or a skipped item with its reason.
 */
#include "TidewellUI/Session/CustomScanFolder.h"

#include "CleanerCore/Safety/SafePathPolicy.h"
#include "CleanerCore/Scan/DeviceFileFolderRelation.h"
#include "CleanerCore/Scan/StorageProfiles.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "foundation/Bookmark.h"
#include "foundation/FileStatus.h"
#include "foundation/FolderWalk.h"

namespace {

/// As the place is at which a disk is mounted, while that isn't there.
bool isEmpty(const Path& folder) {
  // One step of the walk is enough to tell. A folder whose walk can't be started doesn't count as
  // empty.
  auto walk = FolderWalk::of(folder, {.isShallow = true});
  return walk && !walk->next();
}

/// Nothing when `folder` may be looked through.
std::optional<ChosenFolderError> refusalOf(const Path& folder) {
  if (SafePathPolicy::validateCustomRoot(folder)) return std::nullopt;
  // Asked only after the policy has refused, to choose which of the two errors to tell.
  const bool isOnFurtherDisk = SafePathPolicy::isOnFurtherDisk(SafePathPolicy::resolvedPathKey(folder));
  return ChosenFolderError{isOnFurtherDisk ? ChosenFolderError::onFurtherDisk : ChosenFolderError::unsafeRoot,
                           folder};
}

}  // namespace

std::expected<CustomScanFolder, ChosenFolderError> CustomScanFolder::of(const Path& folder) {
  using enum ChosenFolderError::Kind;
  // The record keeps this form as its `fallbackPath`, so two spellings that standardize alike are
  // one folder to the store, which compares these paths.
  const Path path = folder.standardized();
  const auto refused = [&](ChosenFolderError::Kind kind) {
    return std::unexpected(ChosenFolderError{kind, path});
  };
  // Held until the function returns, since the checks and the making of the bookmark all touch the
  // folder.
  const auto access = ScopedAccess::start(path);
  if (!folderExists(path)) return refused(notAccessibleFolder);
  if (auto refusal = refusalOf(path)) return std::unexpected(*std::move(refusal));
  // This comes after the other checks, so a folder that is unsafe as well is reported as unsafe.
  if (DeviceFileFolderRelation::classify(path).kind == DeviceFileFolderRelation::holdsDeviceFiles)
    return refused(holdsDeviceFiles);
  auto bookmark = Bookmark::remember(path);
  if (!bookmark) return std::unexpected(ChosenFolderError{unreachable, path, bookmark.error()});
  return CustomScanFolder{.id = Uuid::random(),
                          .displayName = Path(std::string(path.name())).display(),
                          .fallbackPath = path.bytes(),
                          .bookmarkData = *std::move(bookmark),
                          .createdAt = Date::now()};
}

std::expected<ResolvedCustomScanFolder, ChosenFolderError> CustomScanFolder::resolve() const {
  const auto bookmark = Bookmark::resolve(bookmarkData);
  // Without a resolved bookmark no present place is known, so this error names the recorded path.
  // The later ones name the place that was found.
  if (!bookmark)
    return std::unexpected(
        ChosenFolderError{ChosenFolderError::unreachable, Path(fallbackPath), bookmark.error()});
  const Path url = bookmark->place.standardized();
  const auto access = ScopedAccess::start(url);
  // Both conditions are needed. An empty folder without `isOnOtherVolume` goes on to the policy
  // check; with it, the folder is taken for the bare mount point of a disk that isn't there.
  if (bookmark->isOnOtherVolume && isEmpty(url))
    return std::unexpected(ChosenFolderError{ChosenFolderError::diskMissing, url});
  if (auto refusal = refusalOf(url)) return std::unexpected(*std::move(refusal));
  // A stale bookmark is no error here: the flag goes along, and `CustomScanFolderResolution::of`
  // skips the folder because of it.
  return ResolvedCustomScanFolder{*this, url, bookmark->isStale};
}

ScanLocation ResolvedCustomScanFolder::scanLocation() const {
  // What lies in it counts whole. Hidden things are only offered along with what they lie in.
  std::set<std::string> excluded = DeviceFileFolderRelation::classify(url).childNames;
  excluded.insert({".*", "lost+found"});  // The second is the system's, if the folder is a whole disk.
  return ScanLocation::make({.rootURL = url,
                             .category = CleanupCategory::customFolder,
                             .displayName = folder.displayName,
                             .safety = CleanupSafety::manualReview,
                             .minimumModificationAge = StorageProfiles::defaultMinimumAge,
                             .includesHiddenFiles = true,
                             .includesPackageDescendants = true,
                             .excludedChildNames = std::move(excluded),
                             .maximumInventoryItems = ScanLocation::mostInventoryItems,
                             .protectsRepositories = true});
}

CustomScanFolderResolution CustomScanFolderResolution::of(const std::vector<CustomScanFolder>& folders) {
  CustomScanFolderResolution resolution;
  const auto skip = [&](const Path& url, ItemReason reason) {
    resolution.skippedItems.push_back(SkippedItem::make(url, std::move(reason)));
  };
  for (const CustomScanFolder& folder : folders) {
    auto resolved = folder.resolve();
    if (!resolved) {
      skip(Path(folder.fallbackPath), resolved.error().reason());
    } else if (resolved->bookmarkWasStale) {
      skip(resolved->url, staleReason);
    } else if (DeviceFileFolderRelation::classify(resolved->url).kind
               == DeviceFileFolderRelation::holdsDeviceFiles) {
      // `resolve` doesn't check this, and the folder may have changed since `CustomScanFolder::of`
      // looked at it.
      skip(resolved->url, StorageScannerSkipReason::customFolderHoldsDeviceFiles);
    } else {
      // The location has to be made before the next line moves the folder away. Both lists grow
      // together, so entries at the same index belong together.
      resolution.locations.push_back(resolved->scanLocation());
      resolution.resolvedFolders.push_back(*std::move(resolved));
    }
  }
  return resolution;
}
