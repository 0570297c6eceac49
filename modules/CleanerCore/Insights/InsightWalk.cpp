#include "CleanerCore/Insights/InsightWalk.h"

#include <algorithm>

#include "CleanerCore/Safety/NamePattern.h"
#include "CleanerCore/Safety/SafePathPolicy.h"
#include "CleanerCore/Safety/SyncedFolders.h"
#include "CleanerCore/Scan/DeviceFileRootMatch.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"
#include "foundation/Numbers.h"
#include "foundation/Packages.h"
#include "foundation/Task.h"
#include "foundation/ToolFolders.h"

using namespace StorageScannerSkipReason;

namespace {

constexpr std::int64_t itemsBetweenNews = 1000;

/// Where Windows and file servers keep what was thrown away, and servers what there was on earlier days. All
/// of it goes by itself some day.
constexpr NamePatterns placesOfThePast = {"$RECYCLE.BIN",       "$Recycle.Bin", "RECYCLER",
                                          "#recycle",           "@Recycle",     "#snapshot",
                                          "@Recently-Snapshot", "~snapshot",    "System Volume Information"};

/// What Windows hides: how its folders look, and its memory on disks.
constexpr NamePatterns filesOfWindows = {"desktop.ini",  "Desktop.ini",  "Thumbs.db",
                                         "pagefile.sys", "hiberfil.sys", "swapfile.sys"};

bool isLeftOut(const Path& folder, const std::vector<Path>& leftOut) {
  const auto holdsFolder = [&](const Path& place) { return place.holds(folder); };
  return std::ranges::any_of(leftOut, holdsFolder) || DeviceFileRootMatch::isInsideDeviceFileRoot(folder)
         || placesOfThePast.match(folder.name());
}

}  // namespace

InsightWalk::Totals InsightWalk::root(const Path& root, const std::vector<Path>& leftOut, Notes notes,
                                      const RecordHandler& onRecord) {
  const auto accepted = SafePathPolicy::validateCustomRoot(root, home_);
  const bool isOfUser = accepted || SafePathPolicy::isOnFurtherDisk(root);
  if (auto reason = isOfUser ? whyNothingCanGo(root) : std::nullopt) {
    skip(root, *std::move(reason));
    return {};
  }
  if (!accepted) {
    skip(root, accepted.error().reason());
    return {};
  }
  folders_ = {{ProtectedUserDataTrail(root)}};
  const auto enters = [&](const Path& folder, int) {
    return !isProtectedUserDataPath(folder) && !isLeftOut(folder, leftOut);
  };
  auto walk = FolderWalk::of(root, {.skipsHidden = true,
                                    .enters = enters,
                                    .threads = FolderWalk::mostThreads,
                                    .onError = [this](const FileError& error) {
                                      noteError(error);
                                      return AfterError::goOn;
                                    }});
  if (!walk) {
    skippedItems_.push_back(closedFolder(walk.error()));
    return {};
  }

  if (auto synced = SyncedFolders::around(root)) syncedFolders_.push_back(*std::move(synced));
  totals_ = {};
  root_ = root;
  leftOut_ = &leftOut;
  notes_ = notes;
  onRecord_ = &onRecord;
  std::int64_t visited = 0;
  while (FolderWalk::Entry* item = walk->next()) {
    if (Task::isCancelled()) break;
    if (item->status().isFolder() && isLeftOut(item->path(), leftOut)) {
      item->skipDescendants();
      continue;
    }
    const auto trail = trailOf(*item);
    if (trail.isProtected() || isPieceOfWhole(*item)) {
      totals_.holdsProtected = true;
      item->skipDescendants();
      continue;
    }
    if (visited % itemsBetweenNews == 0) watch_.isAt(item->path());
    const bool isTimeOver = watch_.isTimeOver();
    if (isTimeOver || ++visited > limits_.maximumVisitedItemsPerRoot) {
      if (isTimeOver) skip(root, searchTimeExceeded);
      totals_.isTruncated = true;
      break;
    }
    if (item->isOnOtherVolume()) {
      skip(item->path(), otherVolume);
    } else if (!item->status().isLink()) {
      look(*walk, *item, trail);
    }
  }
  if (totals_.holdsProtected) skip(root, containsProtectedUserData);
  totals_.isTruncated |= !errors_.empty();
  totals_.belongsInMap = totals_.itemCount > 0 || errors_.empty();
  std::ranges::move(std::exchange(errors_, {}), std::back_inserter(skippedItems_));
  return totals_;
}

void InsightWalk::look(FolderWalk& walk, const FolderWalk::Entry& item, const ProtectedUserDataTrail& trail) {
  ++totals_.itemCount;
  // What other people have in a shared folder takes room there, and that is all that is told of it.
  const bool isForUser = !trail.protects(item.status());
  if (item.status().isFile()) {
    totals_.allocatedBytes = saturatingSum(totals_.allocatedBytes, item.status().allocatedSize);
    if (isForUser) noteFile(item);
  } else if (item.status().isFolder()) {
    enter(item, trail);
    const auto signal = isForUser ? SecuritySignal::of(item.name()) : std::nullopt;
    if (signal || isPackageName(item.name())) measure(walk, item, signal);
  }
}

void InsightWalk::noteFile(const FolderWalk::Entry& file) {
  const FileStatus& status = file.status();
  if ((status.size <= 0 && status.allocatedSize <= 0) || filesOfWindows.match(file.name())) return;
  Folder& folder = around(file);
  // Without one of its files a program fails, and the tool that has installed it doesn't notice.
  if (folder.trail.isInLibrary()) return;
  const auto signal = SecuritySignal::of(file.name());
  const bool standsOut = signal || status.allocatedSize >= limits_.minimumLargeFileBytes
                         || status.size >= limits_.minimumDuplicateFileBytes;
  if (!standsOut && (notes_ == Notes::whatStandsOut || folder.isInWorkplace)) return;
  if (folder.pieces->holdForItsContent(file)) {
    totals_.holdsProtected = true;
    return;
  }
  record({file.path(), status, signal, folder.isInWorkplace, folder.isInToolFolder}, folder);
}

/// What lies in a closed folder couldn't be moved, so the folder is named instead, once.
void InsightWalk::record(FileRecord found, Folder& folder) {
  if (!folder.isWritable) {
    const auto writable = checkWritableFolder(found.url.parent());
    folder.isWritable = writable.has_value();
    if (!writable) nameClosed(closedFolder(writable.error()));
  }
  if (*folder.isWritable) (*onRecord_)(std::move(found));
}

/// A read-only disk has many folders.
void InsightWalk::nameClosed(SkippedItem closed) {
  if (closed_.insert(closed.url).second) skippedItems_.push_back(std::move(closed));
}

void InsightWalk::measure(FolderWalk& walk, const FolderWalk::Entry& package,
                          const std::optional<SecuritySignal>& signal) {
  FileRecord found = {package.path(), package.status(), signal};
  const Totals contents = contentsOf(found.url, package.level(), walk);
  totals_.allocatedBytes = saturatingSum(totals_.allocatedBytes, contents.allocatedBytes);
  totals_.itemCount += contents.itemCount;
  totals_.isTruncated |= contents.isTruncated;
  found.status.size = found.status.allocatedSize = contents.allocatedBytes;
  if (signal && !contents.holdsProtected) record(std::move(found), around(package));
}

InsightWalk::Totals InsightWalk::contentsOf(const Path& package, int level, FolderWalk& walk) {
  package_ = package;
  auto outerErrors = std::exchange(errors_, {});
  Totals totals;
  std::int64_t visited = 0;
  while (FolderWalk::Entry* item = walk.nextBelow(level)) {
    if (Task::isCancelled()) break;
    const auto trail = trailOf(*item);
    totals.holdsProtected |= trail.protects(item->status());
    if (trail.isProtected()) {
      skip(package, containsProtectedUserData);
      item->skipDescendants();
      continue;
    }
    --remainingPackageItems_;
    if (++visited > limits_.maximumVisitedItemsPerRoot || remainingPackageItems_ < 0 || watch_.isTimeOver()) {
      totals.isTruncated = true;
      walk.returnTo(level);
      break;
    }
    const FileStatus& status = item->status();
    if (status.isLink() || item->isOnOtherVolume()) continue;
    ++totals.itemCount;
    totals.allocatedBytes = saturatingSum(totals.allocatedBytes, status.allocatedSize);
    if (status.isFolder()) enter(*item, trail);
  }
  std::ranges::move(std::exchange(errors_, std::move(outerErrors)), std::back_inserter(skippedItems_));
  package_ = {};
  return totals;
}

InsightWalk::Folder& InsightWalk::around(const FolderWalk::Entry& item) {
  return folders_[static_cast<size_t>(item.level()) - 1];
}

bool InsightWalk::isPieceOfWhole(const FolderWalk::Entry& item) {
  Folder& folder = around(item);
  if (!folder.pieces) learnFromNames(folder, item);
  return folder.isWhole || folder.pieces->hold(item.name());
}

void InsightWalk::learnFromNames(Folder& folder, const FolderWalk::Entry& itemInIt) {
  const FolderNames& names = itemInIt.namesAround();
  folder.pieces.emplace(itemInIt);
  if (SyncedFolders::areMarkedBy(names)) syncedFolders_.push_back(itemInIt.path().parent());
  if (itemInIt.level() == 1) return;  // All kinds of things lie there, whatever one of them is called.
  folder.isWhole = isWhole(names);
  folder.isInWorkplace = folder.isInWorkplace || isWorkplace(names);
}

void InsightWalk::enter(const FolderWalk::Entry& folder, const ProtectedUserDataTrail& trail) {
  const bool isInWorkplace = around(folder).isInWorkplace;
  const bool isInToolFolder =
      around(folder).isInToolFolder || isBuiltByTools(folder.name()) || isInstalledByTools(folder.name());
  folders_.resize(static_cast<size_t>(folder.level()));
  folders_.push_back({trail, isInWorkplace, isInToolFolder});
}

/// Whether the item is protected, which the names above it decide, too.
ProtectedUserDataTrail InsightWalk::trailOf(const FolderWalk::Entry& item) {
  return around(item).trail.below(item.name());
}

/// A protected place is never named: the folder in which it lies stands for it. Nobody is told to open what
/// belongs to others.
void InsightWalk::noteError(const FileError& error) {
  const bool isProtected = isProtectedUserDataPath(error.path);
  if (!package_.isEmpty() && isProtected) {
    errors_.push_back(SkippedItem::make(package_, containsProtectedUserData));
  } else if (package_.isEmpty() && isLeftOut(error.path, *leftOut_)) {
    return;
  } else if (isProtected) {
    errors_.push_back(SkippedItem::make(root_, containsProtectedUserData));
  } else {
    errors_.push_back(closedFolder(error));
  }
}

void InsightWalk::skip(const Path& url, ItemReason reason) {
  skippedItems_.push_back(SkippedItem::make(url, std::move(reason)));
}
