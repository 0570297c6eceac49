#include "CleanerCore/Scan/StorageScanner.h"

#include <algorithm>
#include <unordered_map>

#include "CleanerCore/Safety/CleanupValidation.h"
#include "CleanerCore/Safety/LinkedUserData.h"
#include "CleanerCore/Safety/ProtectedUserData.h"
#include "CleanerCore/Safety/Repositories.h"
#include "CleanerCore/Safety/SafePathPolicy.h"
#include "CleanerCore/Safety/StoragePlaces.h"
#include "CleanerCore/Safety/SyncedFolders.h"
#include "CleanerCore/Safety/Wholes.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "foundation/FolderWalk.h"
#include "foundation/Numbers.h"
#include "foundation/Packages.h"
#include "foundation/SilentFolders.h"
#include "foundation/Task.h"
#include "foundation/Trash.h"

using namespace StorageScannerSkipReason;

namespace {

/// What the scan found so far, and how far it is.
class Findings {
 public:
  Findings(size_t locations, Date now, const StorageScanner::ProgressHandler& onProgress)
      : onProgress_(onProgress) {
    report_.scannedAt = now;
    if (onProgress_) onProgress_(StorageScanProgress::idle());
    progress_.totalLocations = static_cast<std::int64_t>(locations);
  }

  void skip(SkippedItem item) { report_.skippedItems.push_back(std::move(item)); }
  void skip(const Path& url, ItemReason reason) { skip(SkippedItem::make(url, std::move(reason))); }
  /// Says it once, though several locations may lie in one folder.
  void skipRoot(const Path& root, ItemReason reason) { skipRoot(SkippedItem::make(root, std::move(reason))); }
  void skipRoot(SkippedItem item) {
    auto& skipped = report_.skippedItems;
    if (std::ranges::find(skipped, item) == skipped.end()) skipped.push_back(std::move(item));
  }
  void offer(CleanupCandidate candidate) { report_.candidates.push_back(std::move(candidate)); }
  bool haveOffered() const { return !report_.candidates.empty(); }

  void beginLocation(const Path& root) {
    skippedBefore_ = std::ssize(report_.skippedItems);
    progress_.completedItemsInCurrentLocation = 0;
    progress_.totalItemsInCurrentLocation = {};
    tell(root);
  }
  void beginItem() {
    ++progress_.completedItemsInCurrentLocation;
    count();
  }
  /// Only the place changes while an item is looked through.
  void walk(const FolderWalk::Entry& inside) {
    if (!onProgress_) return;
    progress_.currentURL = inside.path();
    onProgress_(progress_);
  }
  void endItem(const Path& item) {
    ++progress_.completedItems;
    tell(item);
  }
  /// All items of the location were looked at. It covers its whole root, or only those of certain names.
  void endItems(const Path& root, const std::set<std::string>& onlyNames) {
    progress_.totalItemsInCurrentLocation = progress_.completedItemsInCurrentLocation;
    const auto isUnread = [](const SkippedItem& item) { return isAccessProblem(item.cause); };
    if (Task::isCancelled()
        || std::any_of(report_.skippedItems.begin() + skippedBefore_, report_.skippedItems.end(), isUnread))
      return;
    if (onlyNames.empty()) report_.scannedRoots.push_back(root);
    for (const std::string& name : onlyNames) report_.scannedRoots.push_back(root / name);
  }
  /// The root itself was all there was to look at.
  void endRoot() {
    ++progress_.completedItems;
    progress_.completedItemsInCurrentLocation = 1;
    progress_.totalItemsInCurrentLocation = 1;
  }
  void endLocation(const Path& root) {
    ++progress_.completedLocations;
    tell(root);
  }

  ScanReport finish() && {
    nameSilentFolders();
    if (!Task::isCancelled()) {
      progress_.completedItemsInCurrentLocation = 0;
      progress_.totalItemsInCurrentLocation = {};
      progress_.completedLocations = progress_.totalLocations;
      tell({});
    }
    report_.hasCompletedScan = !Task::isCancelled();
    return ScanReport::make(std::move(report_));
  }

 private:
  /// Whoever made the locations has left out places in them.
  void nameSilentFolders() {
    for (const Path& folder : silentFolders()) {
      const auto isIn = [&](const SkippedItem& item) { return folder.holds(item.url); };
      if (std::ranges::none_of(report_.skippedItems, isIn)) skip(folder, folderDoesNotAnswer);
    }
  }
  void count() {
    progress_.foundCandidates = static_cast<std::int64_t>(report_.candidates.size());
    progress_.skippedItems = static_cast<std::int64_t>(report_.skippedItems.size());
  }
  void tell(std::optional<Path> place) {
    if (!onProgress_) return;
    count();
    progress_.currentURL = std::move(place);
    progress_.fractionCompleted = shareOf(progress_.completedLocations, progress_.totalLocations).value_or(1);
    onProgress_(progress_);
  }

  const StorageScanner::ProgressHandler& onProgress_;
  ScanReport report_;
  StorageScanProgress progress_;
  std::ptrdiff_t skippedBefore_ = 0;
};

/// What was found out about one item and everything in it.
struct Inventory {
  Path item;
  Date latest;  ///< The newest date of any of it.
  std::int64_t bytes = 0;
  std::int64_t count = 0;
  std::optional<SkippedItem> obstacle = {};  ///< For which the item isn't offered, whatever else is in it.
  /// How many names of each file that has several were found, by its number.
  std::unordered_map<std::uint64_t, std::uint32_t> names = {};

  /// A file with several names frees its bytes with the last of them: one that lies elsewhere, too, doesn't.
  void add(const FileStatus& file) {
    if (file.linkCount > 1 && ++names[file.inode] != file.linkCount) return;
    bytes = saturatingSum(bytes, file.allocatedSize);
  }
};

/// Why something is left alone that the trail protects. `userData` is said of people's own data.
const FixedReason& protection(const ProtectedUserDataTrail& trail, const FileStatus& status,
                              const FixedReason& userData) {
  if (trail.isInRepository()) return underVersionControl;
  return !trail.isProtected() && trail.isListenedTo(status) ? listenedTo : userData;
}

/// Looks at everything directly inside the folder of one location.
///
/// A single walk leads through all of it, so that it can read ahead over the ends of small items.
class LocationScan {
 public:
  LocationScan(const ScanLocation& location, const Path& root,
               const StorageScanner::Configuration& configuration, Date now, Findings& findings)
      : location_(location),
        root_(root),
        limit_(location.maximumInventoryItems.value_or(configuration.maximumInventoryItemsPerCandidate)),
        progressInterval_(configuration.inventoryProgressItemInterval),
        now_(now),
        findings_(findings),
        rootTrail_(ProtectedUserDataTrail(root).withRepositories(location.protectsRepositories)) {}

  void run() {
    if (location_.protectsRepositories && Repositories::around(root_))
      return findings_.skipRoot(root_, underVersionControl);
    if (location_.protectsRepositories && isInWhole(root_))
      return findings_.skipRoot(root_, protectedUserDataPath);
    if (auto reason = whyNothingCanGo(root_)) return findings_.skipRoot(root_, *std::move(reason));
    if (const auto writable = checkWritableFolder(root_); !writable)
      return findings_.skipRoot(closed(writable.error()));
    auto walk =
        FolderWalk::of(root_, {.skipsHidden = !location_.includesHiddenFiles,
                               .enters = [this](auto& path, int level) { return enters(path, level); },
                               .threads = FolderWalk::mostThreads,
                               .onError =
                                   [this](const FileError& error) {
                                     noteError(error);
                                     return AfterError::goOn;
                                   }});
    if (!walk) return findings_.skipRoot(closed(walk.error()));
    while (const FolderWalk::Entry* item = walk->next()) {
      if (Task::isCancelled()) break;
      if (!children_.admit(item->name(), item->status().isFile())) continue;
      const Path path = item->path();
      findings_.beginItem();
      examine(*walk, *item, path);
      walk->returnTo(1);  // What lies in something that was skipped is no item itself.
      findings_.endItem(path);
    }
    findings_.endItems(root_, location_.includedChildNames);
  }

 private:
  struct Folder {
    ProtectedUserDataTrail trail;
    bool isEntered = false;
  };

  SkippedItem closed(const FileError& refusal) const {
    return closedFolder(refusal,
                        location_.protectsRepositories ? protectedUserDataPath : folderOfAdministrator);
  }

  bool enters(const Path& folder, int level) const {
    if (isProtectedUserDataPath(folder)) return false;
    // Many caches are called after an app, "com.example.app": they are no packages.
    if (level == 1) return children_.admit(folder.name(), false) && !trashes_.touch(folder);
    return location_.includesPackageDescendants || !isPackageName(folder.name());
  }

  bool isRecent(Date date) const {
    return location_.minimumModificationAge > 0 && now_ - date < location_.minimumModificationAge;
  }

  void examine(FolderWalk& walk, const FolderWalk::Entry& item, const Path& path) {
    const FileStatus status = item.status();
    if (status.isLink()) return findings_.skip(path, symbolicLinkSkipped);
    const auto trail = rootTrail_.below(item.name());
    if (trail.protects(status)) return findings_.skip(path, protection(trail, status, protectedUserDataPath));
    if (isPieceOfWhole(item)) return findings_.skip(path, protectedUserDataPath);
    if (trashes_.hold(path)) return findings_.skip(path, protectedUserDataPath);
    if (trashes_.touch(path)) return findings_.skip(path, containsProtectedUserData);
    if (item.isOnOtherVolume()) return findings_.skip(path, otherVolume);

    inventory_ = {.item = path, .latest = status.modified};
    if (!status.isFolder()) {
      inventory_->add(status);
    } else if (const auto writable = checkWritableFolder(path); !writable) {
      inventory_->obstacle = closed(writable.error());
    } else {
      folders_ = {{trail}};
      lookThrough(walk);
    }
    const Inventory inventory = *std::exchange(inventory_, std::nullopt);
    if (Task::isCancelled()) return;

    if (inventory.obstacle) return findings_.skip(*inventory.obstacle);
    if (isRecent(inventory.latest)) return findings_.skip(heldBack(inventory));
    if (inventory.bytes <= 0) return findings_.skip(path, inventory.names.empty() ? emptyItem : freesNothing);
    offer(path, status, inventory);
  }

  /// What lies in a folder that people have added is offered one by one.
  bool isPieceOfWhole(const FolderWalk::Entry& item) {
    if (!location_.protectsRepositories) return false;
    if (!pieces_) pieces_.emplace(item);
    return pieces_->hold(item.name()) || pieces_->holdForItsContent(item);
  }

  void lookThrough(FolderWalk& walk) {
    while (const FolderWalk::Entry* item = walk.nextBelow(1)) {
      if (Task::isCancelled()) return;
      if (!inventory_->obstacle) add(*item);
      if (inventory_->obstacle) return walk.returnTo(1);
    }
  }

  /// Adds something that lies inside the item to its inventory.
  void add(const FolderWalk::Entry& inside) {
    Inventory& inventory = *inventory_;
    ++inventory.count;
    if (inventory.count == 1 || inventory.count % progressInterval_ == 0) findings_.walk(inside);

    const auto depth = static_cast<size_t>(inside.level()) - 1;
    Folder& around = folders_[depth - 1];
    const auto trail = around.trail.below(inside.name());
    const FileStatus& status = inside.status();
    const bool isFirst = !std::exchange(around.isEntered, true);
    const bool mayBelongToWhole = mayHoldWholes(around);
    if (isFirst && mayBelongToWhole && holdsWhole(inside.namesAround()))
      return stopAt(inventory.item, containsProtectedUserData);
    if (trail.protects(status))
      return stopAt(inventory.item, protection(trail, status, containsProtectedUserData));
    if (mayBelongToWhole && isWhole(inside)) return stopAt(inventory.item, containsProtectedUserData);
    if (inventory.count > limit_) return stopAt(inventory.item, folderInventoryLimitExceeded);
    if (inside.isOnOtherVolume()) return stopAt(inside.path(), otherVolume);
    if (status.isLink()) return;
    inventory.latest = std::max(inventory.latest, status.modified);
    if (!status.isFolder()) return inventory.add(status);
    if (isLocked(inside)) {
      inventory.obstacle = closed({EACCES, inside.path()});
      return;
    }
    folders_.resize(depth);
    folders_.push_back({trail});
  }

  /// Backups and the like. Among caches there are databases as well, and all of them can go. Programs bring
  /// keys along, to try themselves out.
  bool mayHoldWholes(const Folder& folder) const {
    return location_.category == CleanupCategory::customFolder && !folder.trail.isInLibrary();
  }

  void stopAt(const Path& place, ItemReason reason) {
    inventory_->obstacle = SkippedItem::make(place, std::move(reason));
  }

  void noteError(const FileError& error) {
    if (!inventory_) {
      // Something directly inside the root would not even say what it is.
      if (!children_.admit(error.path.name(), false)) return;
      findings_.beginItem();
      findings_.skip(error.path, ItemReason::of(error));
      return findings_.endItem(error.path);
    }
    if (inventory_->obstacle) return;
    if (isProtectedUserDataPath(error.path)) return stopAt(inventory_->item, containsProtectedUserData);
    inventory_->obstacle = closed(error);
  }

  SkippedItem heldBack(const Inventory& inventory) const {
    const bool isWritten = location_.isInUse && StoragePlaces::isLogOfSession(inventory.item);
    return SkippedItem::make(inventory.item, isWritten ? writtenBySession : recentlyModified,
                             inventory.bytes);
  }

  void offer(const Path& path, const FileStatus& status, const Inventory& inventory) {
    const auto identity = FileResourceIdentity::of(path);
    // Another item took its place while it was looked through.
    if (identity && (identity->systemFileNumber != status.inode || identity->creationDate != status.created))
      return findings_.skip(path, recentlyModified);
    findings_.offer(CleanupCandidate::make({.url = path,
                                            .category = location_.category,
                                            .sizeBytes = inventory.bytes,
                                            .lastModified = inventory.latest,
                                            .resourceIdentity = identity,
                                            .isSelectedByDefault = startsOutSelected(inventory.latest),
                                            .safety = location_.safety,
                                            .appCacheContext = location_.appCacheContext,
                                            .isInUse = location_.isInUse,
                                            .isSynced = isSynced(path)}));
  }

  /// All that lies in the root has the same folders around it.
  bool isSynced(const Path& item) {
    if (location_.category != CleanupCategory::customFolder) return false;
    if (!isSynced_) isSynced_ = SyncedFolders::around(item).has_value();
    return *isSynced_;
  }

  bool startsOutSelected(Date latest) const {
    const double minimumAge = location_.preselectionMinimumAge;
    if (!location_.isSelectedByDefault || minimumAge <= 0) return location_.isSelectedByDefault;
    return latest <= now_ && now_ - latest >= minimumAge;
  }

  const ScanLocation& location_;
  const Path& root_;
  const std::int64_t limit_;
  const std::int64_t progressInterval_;
  const Date now_;
  Findings& findings_;

  const ChildRules children_ = ChildRules(location_);
  const TrashPlaces trashes_;
  const ProtectedUserDataTrail rootTrail_;
  std::optional<PiecesOfWholes> pieces_;  ///< Among what lies directly in the root.
  std::optional<bool> isSynced_;          ///< Nothing before anything is offered.

  // Of the item that is being looked through:
  std::optional<Inventory> inventory_;
  std::vector<Folder> folders_;  ///< Itself and those on the way down.
};

}  // namespace

StorageScanner::StorageScanner(Configuration configuration) : configuration_(configuration) {
  for (std::int64_t* number :
       {&configuration_.maximumInventoryItemsPerCandidate, &configuration_.inventoryProgressItemInterval})
    *number = std::max<std::int64_t>(*number, 1);
}

ScanReport StorageScanner::scan(const std::vector<ScanLocation>& locations, Date now,
                                const ProgressHandler& onProgress) const {
  LinkedUserData::lookUp();
  const Path home = HostFolders().home();
  const auto criticalPathKeys = SafePathPolicy::criticalPathKeys();
  Findings findings(locations.size(), now, onProgress);
  for (const ScanLocation& location : locations) {
    if (Task::isCancelled()) break;
    const Path root = location.rootURL.standardized();
    findings.beginLocation(root);
    const auto folder = FileStatus::followingLinks(root);
    if (!folder && !doesAnswer(root)) {
      findings.skipRoot(root, ItemReason::of(folder.error()));
    } else if (!folder || !folder->isFolder()) {
      findings.skipRoot(root, folderDoesNotExist);
    } else if (!SafePathPolicy::isAcceptableRoot(location, home, criticalPathKeys)) {
      const CleaningError error = {CleaningError::pathNotAllowed, SafePathPolicy::resolvedPathKey(root)};
      findings.skipRoot(root, error.reason());
    } else if (location.depth == ScanDepth::directoryItself) {
      findings.skip(root, scanRootIsNotCandidate);
      findings.endRoot();
    } else {
      LocationScan(location, root, configuration_, now, findings).run();
    }
    findings.endLocation(root);
  }
  const auto status = FileStatus::followingLinks(home);
  if (!findings.haveOffered() && status && !status->isOwn() && status->owner != 0)
    findings.skip(home, homeOfAnotherUser);
  return std::move(findings).finish();
}
