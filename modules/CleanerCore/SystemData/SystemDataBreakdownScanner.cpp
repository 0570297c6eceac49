/*
 * Measures how much room each piece of system data takes and reports the pieces one after another.
 * A PieceMeasurer walks the roots of one definition and adds files to a child, the child to its
 * root and the root to the piece. Measurers share two things: the table of files with several
 * names, so that such a file counts only in the piece that meets it first, and the app data found
 * among the caches, which the application support piece takes over. The order of the definitions
 * therefore affects the result. What is left out is remembered in flags that turn a sum into a
 * lower bound.
 */
#include "CleanerCore/SystemData/SystemDataBreakdownScanner.h"

#include <algorithm>
#include <limits>
#include <map>
#include <optional>
#include <set>
#include <unordered_map>
#include <unordered_set>

#include "CleanerCore/Safety/ProtectedUserData.h"
#include "CleanerCore/Safety/SystemDataRootState.h"
#include "CleanerCore/Scan/StorageProfiles.h"
#include "CleanerCore/SystemData/SystemDataPieceDefinition.h"
#include "foundation/FolderWalk.h"
#include "foundation/Numbers.h"
#include "foundation/Task.h"
#include "foundation/Volume.h"
#include "text/Texts.h"

namespace {

constexpr size_t mostChildren = 3;

// Only these kinds fill `largestChildren`; for the others endChild() stops once the root has its
// sum.
bool tracksChildren(SystemDataPieceKind kind) {
  using enum SystemDataPieceKind;
  return kind == userCaches || kind == userLogs || kind == appContainers || kind == applicationSupport;
}

/// What was added up.
struct Amount {
  std::int64_t bytes = 0;
  bool hasFiles = false;
  bool isPartial = false;  ///< Something was left out.

  // If the sum overflows, it stays at the largest 64-bit number and becomes partial, so it reads
  // as "at least" instead of turning negative. One partial part makes the whole partial.
  void add(const Amount& part) {
    const auto sum = exactSum(bytes, part.bytes);
    bytes = sum.value_or(std::numeric_limits<std::int64_t>::max());
    hasFiles |= part.hasFiles;
    isPartial |= part.isPartial || !sum;
  }
  SystemDataMeasurement measurement() const {
    return {isPartial ? SystemDataMeasurement::atLeast : SystemDataMeasurement::exact, bytes};
  }
};

// Larger ones come first; equal sizes go by name, so that the order doesn't depend on the walk.
bool isLarger(const SystemDataChild& left, const SystemDataChild& right) {
  if (left.measurement.bytes != right.measurement.bytes)
    return left.measurement.bytes > right.measurement.bytes;
  return compareComposed(left.name, right.name) < 0;
}

/// Tells what another piece measures, also where letter case doesn't count in names.
class ExcludedItems {
 public:
  ExcludedItems(const std::vector<Path>& items, const Path& root) {
    const auto volume = Volume::holding(root);
    // The volume of the root decides for all items. If it can't be told, letter case is ignored.
    foldsCase_ = !volume || !volume->isCaseSensitive;
    for (const Path& item : items) {
      paths_.insert(keyOf(item.bytes()));
      names_.insert(keyOf(item.name()));
    }
  }

  bool contain(const Path& item) const { return !paths_.empty() && paths_.contains(keyOf(item.bytes())); }
  /// Builds no path for the many items that are called otherwise.
  bool contain(const FolderWalk::Entry& item) const {
    // The name is a cheap first test: any item called "docker" passes it, and only then is its
    // whole path built and compared.
    return !names_.empty() && names_.contains(keyOf(item.name())) && contain(item.path());
  }

 private:
  std::string keyOf(std::string_view text) const { return foldsCase_ ? caseFolded(text) : std::string(text); }

  bool foldsCase_ = false;
  std::unordered_set<std::string> paths_, names_;
};

/// Which piece has counted a file of several names, by device and file number.
using CountedLinks = std::map<std::uint64_t, std::unordered_map<std::uint64_t, SystemDataPieceKind>>;

/// The cache folder, in which a check offers most things, but not what is or holds people's own.
struct CacheFolder {
  explicit CacheFolder(const HostFolders& home) : folder(home.desktopCaches()) {
    // The cache folder itself is not taken, since the walk divides its root anyway.
    for (const ScanLocation& location : StorageProfiles::defaultLocations(ScanScope::full, home.home()))
      if (folder.strictlyHolds(location.rootURL)) dividedFolders.insert(location.rootURL);
  }

  Path folder;
  std::set<Path> dividedFolders;  ///< Those in it whose things are offered one by one.
  /// What isn't offered: it counts as the data of its apps.
  std::vector<std::pair<std::string, Amount>> appData;
};

/// Measures one piece, root after root.
class PieceMeasurer {
 public:
  PieceMeasurer(const SystemDataPieceDefinition& definition, const HostFolders& home, const Path& systemRoot,
                std::int64_t itemBudget, CountedLinks& countedLinks, CacheFolder& caches)
      : definition_(definition),
        home_(home),
        countedLinks_(countedLinks),
        caches_(caches),
        trustedBases_{home.home(), systemRoot},
        remainingItems_(itemBudget),
        piece_{.kind = definition.kind, .action = definition.action} {}

  // The state of the root is checked first, so one that is refused there is never walked. Once the
  // budget is used up, further roots are passed over; the child that hit the limit is already
  // marked as partial.
  void measure(const Path& root) {
    if (isBudgetExhausted_ || Task::isCancelled()) return;
    if (const auto obstacle = SystemDataPaths::rootState(root, trustedBases_)) return refuse(*obstacle);
    const auto status = FileStatus::of(root);
    if (!status) return refuse(status.error());
    if (status->isFile()) {
      beginRoot(root);
      beginChild(root);
      if (takeItem()) count(*status);
      endRoot();
    } else if (status->isFolder()) {
      measureFolder(root, *status);
    } else {
      refuse(SystemDataRootState::unreadable);
    }
  }

  void holdBack() { ++piece_.deferredOtherAppDataRootCount; }

  /// Adds what was found among the caches, though it is none.
  void takeAppData() {
    // The cache folder becomes one more root of this piece. Its amounts are taken over whole,
    // since budget and link table were applied when the caches were walked.
    if (caches_.appData.empty()) return;
    beginRoot(caches_.folder);
    for (const auto& [name, amount] : caches_.appData) {
      beginChild(caches_.folder / name);
      child_ = amount;
    }
    endRoot();
  }

  SystemDataPiece finish() && {
    piece_.measurement = measurement();
    return std::move(piece_);
  }

 private:
  // A missing root raises no counter, so that a piece with nothing but missing roots can be called
  // absent.
  void refuse(SystemDataRootState obstacle) {
    if (obstacle == SystemDataRootState::unreadable) ++piece_.unreadableRootCount;
    if (obstacle == SystemDataRootState::symlinked) ++piece_.symlinkedRootCount;
  }
  void refuse(const FileError& error) {
    refuse(error.isMissing() ? SystemDataRootState::missing : SystemDataRootState::unreadable);
  }

  void beginRoot(const Path& root) {
    hasReadRoot_ = true;
    rootPath_ = root;
    root_ = child_ = {};
    isChildAppData_ = false;
  }
  void endRoot() {
    // The last child is still open here; without this its bytes would be missing from the root.
    endChild();
    piece_.rootMeasurements.push_back({home_.abbreviated(rootPath_), root_.measurement()});
    whole_.add(root_);
  }

  void beginChild(const Path& path) {
    endChild();
    childPath_ = path;
  }
  // Closes the child and empties it, so that closing it twice adds nothing. App data found in the
  // cache folder is set aside and not added to this root, or two pieces would count it.
  void endChild() {
    const Amount child = std::exchange(child_, {});
    const std::string name(rootPath_.strictlyHolds(childPath_) ? *rootPath_.relativeName(childPath_)
                                                               : childPath_.name());
    if (std::exchange(isChildAppData_, false)) {
      if (child.hasFiles) caches_.appData.emplace_back(name, child);
      return;
    }
    root_.add(child);
    if (!child.hasFiles || !tracksChildren(piece_.kind)) return;
    auto& largest = piece_.largestChildren;
    // With 9, 7 and 5 GB in the list, a child of 8 GB becomes the second and the one of 5 GB drops
    // out.
    largest.push_back({Path(name).display(), child.measurement()});
    std::ranges::sort(largest, isLarger);
    if (largest.size() > mostChildren) largest.pop_back();
  }

  /// Whether the piece may look at one more item.
  bool takeItem() {
    // With a budget of 2, two calls return true and the third returns false and marks the child as
    // partial. The budget covers all roots of the piece together.
    isBudgetExhausted_ = remainingItems_ <= 0;
    if (isBudgetExhausted_) child_.isPartial = true;
    --remainingItems_;
    return !isBudgetExhausted_;
  }

  void count(const FileStatus& file) {
    // Another name of the same file adds nothing, whichever piece it is in. The flag is set only
    // if a different piece has counted the file.
    if (file.linkCount > 1) {
      const auto [counted, isNew] = countedLinks_[file.device].emplace(file.inode, piece_.kind);
      piece_.hasFilesCountedElsewhere |= counted->second != piece_.kind;
      if (!isNew) return;
    }
    // This is the room taken on the disk, which for a sparse file is less than its length.
    child_.add({.bytes = file.allocatedSize, .hasFiles = true});
  }

  /// Whether protected data in the root is left out. The disks of virtual machines and the data of sandboxed
  /// apps are what their pieces are about, and what programs keep among the caches takes room there, too.
  bool protects(const Path& root) const {
    const Path usual = home_.usualPlace(root);
    return definition_.kind != SystemDataPieceKind::containerAndVMImages && usual != home_.home() / ".cache"
           && usual != home_.home() / ".var/app" && usual != home_.home() / "snap";
  }

  void measureFolder(const Path& root, const FileStatus& status) {
    const ExcludedItems excluded(definition_.excludedSubpaths, root);
    const bool isProtecting = protects(root);
    // The loop below must skip the same excluded folders: it puts none of them on its stack, so
    // their contents would be matched with the wrong parent.
    const auto enters = [&](const Path& folder, int) {
      return !excluded.contain(folder) && !(isProtecting && isProtectedUserDataPath(folder));
    };
    // An error below the current child makes that child partial, any other error the root. The
    // walk goes on, so that one closed folder doesn't cost the rest.
    const auto onError = [&](const FileError& error) {
      (childPath_.holds(error.path) ? child_ : root_).isPartial = true;
      return Task::isCancelled() ? AfterError::stop : AfterError::goOn;
    };
    auto walk =
        FolderWalk::of(root, {.enters = enters, .threads = FolderWalk::mostThreads, .onError = onError});
    if (!walk) return refuse(walk.error());
    // Two roots can lead to the same folder by different paths. The second one ends here, before
    // it gets an entry in `rootMeasurements`.
    const bool isNew = folders_.emplace(status.device, status.inode).second;
    if (!isNew) return;

    beginRoot(root);
    const bool isCacheFolder = piece_.kind == SystemDataPieceKind::userCaches && root == caches_.folder;
    std::vector<Folder> folders = {{ProtectedUserDataTrail(root), true}};
    for (const FolderWalk::Entry& item : *walk) {
      // The root stays open, but breakdown() drops the piece of a cancelled task anyway.
      if (Task::isCancelled()) return;
      // Cuts the stack back to the parent of the item. For a, a/b and c: a is on level 1 and finds
      // the root, b is on level 2 and finds a, and c cuts back to the root. This needs each folder
      // to arrive before its contents.
      folders.resize(static_cast<size_t>(item.level()));
      const Folder& around = folders.back();
      if (around.isDivided) beginChild(item.path());
      // Leaving the loop still reaches endRoot(), which keeps what was counted. Excluded items use
      // up the budget as well.
      if (!takeItem()) break;
      if (excluded.contain(item)) continue;

      const auto trail = around.trail.below(item.name());
      // A divided folder is begun as a child, too, but its items then start children of their own,
      // so it stays empty and isn't listed.
      const bool isDivided =
          isCacheFolder && around.isDivided && caches_.dividedFolders.contains(item.path());
      folders.push_back({trail, isDivided});
      // One protected item is enough to set the whole child aside; the flag holds until endChild()
      // clears it.
      isChildAppData_ |= isCacheFolder && trail.protects(item.status());
      if (isProtecting && trail.isProtected()) {
        piece_.skippedProtectedContent = root_.isPartial = true;
      } else if (item.isOnOtherVolume()) {
        child_.isPartial = true;
      } else if (item.status().isFile()) {
        count(item.status());
      }
    }
    endRoot();
  }

  SystemDataMeasurement measurement() const {
    const bool wasHeldBack = piece_.deferredOtherAppDataRootCount > 0;
    const bool wasRefused = piece_.unreadableRootCount > 0 || piece_.symlinkedRootCount > 0;
    // One root that was read is enough for a number: 3 GB there and a second root that is
    // unreadable give "at least 3 GB".
    if (hasReadRoot_) {
      Amount whole = whole_;
      whole.isPartial |= wasHeldBack || wasRefused;
      return whole.measurement();
    }
    // Nobody could measure the operating system itself.
    if (piece_.kind == SystemDataPieceKind::operatingSystem) return {SystemDataMeasurement::unknown};
    if (wasHeldBack) return {SystemDataMeasurement::notMeasuredYet};
    return {wasRefused ? SystemDataMeasurement::unknown : SystemDataMeasurement::absent};
  }

  /// One on the way down.
  struct Folder {
    ProtectedUserDataTrail trail;
    bool isDivided;  ///< What lies directly in it is measured one by one.
  };

  const SystemDataPieceDefinition& definition_;
  const HostFolders& home_;
  CountedLinks& countedLinks_;
  CacheFolder& caches_;
  const std::vector<Path> trustedBases_;
  std::int64_t remainingItems_;
  bool isBudgetExhausted_ = false;
  bool hasReadRoot_ = false;
  SystemDataPiece piece_;
  Amount whole_;
  Path rootPath_;
  Amount root_;   ///< Without `child_`.
  Amount child_;  ///< What lies at `childPath_`, directly in the root or in a folder that is divided.
  bool isChildAppData_ = false;
  Path childPath_;
  /// Roots, by device and file number, so that each counts once.
  std::set<std::pair<std::uint64_t, std::uint64_t>> folders_;
};

bool isHeldBack(const SystemDataPieceDefinition& definition, const Path& root,
                SystemDataMeasurementScope scope) {
  return scope == SystemDataMeasurementScope::withoutOtherAppData
         && std::ranges::find(definition.otherAppDataRoots, root) != definition.otherAppDataRoots.end();
}

}  // namespace

SystemDataBreakdownScanner::SystemDataBreakdownScanner(const Path& homeDirectory, Path systemRoot,
                                                       std::int64_t itemBudgetPerPiece)
    : home_(homeDirectory), systemRoot_(std::move(systemRoot)), itemBudgetPerPiece_(itemBudgetPerPiece) {}

SystemDataBreakdown SystemDataBreakdownScanner::breakdown(SystemDataMeasurementScope scope,
                                                          const ProgressHandler& onProgress) const {
  auto definitions = SystemDataPieceDefinition::definitions(home_.home(), systemRoot_);
  // Collected before pieces are dropped below, so that the disks are the same if only some pieces
  // are measured. Roots held back are left out here, too.
  std::vector<Path> places;
  for (const SystemDataPieceDefinition& definition : definitions)
    std::ranges::copy_if(definition.roots, std::back_inserter(places),
                         [&](const Path& root) { return !isHeldBack(definition, root, scope); });
  SystemDataBreakdown breakdown = {.disks = VolumeSpace::ofDisksHolding(places)};

  // A piece that stays is measured with all of its roots, not only those of other apps. The total
  // told to `onProgress` counts only the pieces that stay.
  if (scope == SystemDataMeasurementScope::otherAppDataOnly)
    std::erase_if(definitions, [](const auto& definition) { return definition.otherAppDataRoots.empty(); });
  // Both start empty in each call and must outlive the measurers, which hold references to them.
  CountedLinks countedLinks;
  CacheFolder caches(home_);
  for (const SystemDataPieceDefinition& definition : definitions) {
    PieceMeasurer measurer(definition, home_, systemRoot_, itemBudgetPerPiece_, countedLinks, caches);
    for (const Path& root : definition.roots) {
      if (isHeldBack(definition, root, scope)) {
        measurer.holdBack();
      } else {
        measurer.measure(root);
      }
    }
    // This can only take what an earlier piece has set aside, so the caches have to be measured
    // before.
    if (definition.kind == SystemDataPieceKind::applicationSupport) measurer.takeAppData();
    // Comes before finish(), so that a piece measured halfway is neither returned nor reported.
    if (Task::isCancelled()) break;

    breakdown.pieces.push_back(std::move(measurer).finish());
    onProgress({breakdown.pieces.back(), std::ssize(breakdown.pieces), std::ssize(definitions)});
  }
  return breakdown;
}
