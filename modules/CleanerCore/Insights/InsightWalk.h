#pragma once

#include <set>

#include "CleanerCore/Insights/FileRecord.h"
#include "CleanerCore/Insights/MacStorageInsightScanner.h"
#include "CleanerCore/Model/SkippedItem.h"
#include "CleanerCore/Safety/ProtectedUserData.h"
#include "CleanerCore/Safety/Wholes.h"
#include "foundation/FolderWalk.h"

/// Goes through the folders of one insight scan, measures them and notes the files that can matter.
///
///     InsightWalk walk(home, limits, watch);
///     walk.root(folder, {}, InsightWalk::Notes::whatStandsOut, [&](FileRecord file) { … });
///
/// Packages, and folders with a security signal, are measured as one item each. Hidden items, links, other
/// volumes, the files of phones and tablets and pieces of wholes are passed over. Other people's files are
/// measured, but get no record.
class InsightWalk {
 public:
  InsightWalk(Path home, const MacStorageInsightScanner::Configuration& limits, const SearchWatch& watch)
      : home_(std::move(home)),
        limits_(limits),
        watch_(watch),
        remainingPackageItems_(limits.maximumVisitedItemsPerRoot) {}

  /// Which files get a record.
  enum class Notes {
    everything,
    whatStandsOut,  ///< By its size or its name.
  };

  struct Totals {
    std::int64_t allocatedBytes = 0;
    std::int64_t itemCount = 0;
    bool isTruncated = false;
    bool belongsInMap = false;
    bool holdsProtected = false;  ///< A package that does can't be cleaned up.
  };
  /// Given each record as soon as there is one: a home has too many files to keep them all.
  using RecordHandler = std::function<void(FileRecord)>;
  /// Walks one folder, but not the places in it that are to be `leftOut`.
  Totals root(const Path& root, const std::vector<Path>& leftOut, Notes notes, const RecordHandler& onRecord);

  std::vector<SkippedItem>& skippedItems() { return skippedItems_; }
  /// Those in which or around which the walk has been.
  std::vector<Path>& syncedFolders() { return syncedFolders_; }

 private:
  /// One on the way down.
  struct Folder {
    ProtectedUserDataTrail trail;
    bool isInWorkplace = false;
    bool isInToolFolder = false;
    bool isWhole = false;
    std::optional<PiecesOfWholes> pieces = {};  ///< Known from the first item in it on.
    std::optional<bool> isWritable = {};        ///< Nothing before anybody has asked, which takes its time.
  };

  void look(FolderWalk& walk, const FolderWalk::Entry& item, const ProtectedUserDataTrail& trail);
  void noteFile(const FolderWalk::Entry& file);
  void record(FileRecord found, Folder& folder);
  void nameClosed(SkippedItem closed);
  void measure(FolderWalk& walk, const FolderWalk::Entry& package,
               const std::optional<SecuritySignal>& signal);
  Totals contentsOf(const Path& package, int level, FolderWalk& walk);
  Folder& around(const FolderWalk::Entry& item);
  bool isPieceOfWhole(const FolderWalk::Entry& item);
  void learnFromNames(Folder& folder, const FolderWalk::Entry& itemInIt);
  void enter(const FolderWalk::Entry& folder, const ProtectedUserDataTrail& trail);
  ProtectedUserDataTrail trailOf(const FolderWalk::Entry& item);
  void noteError(const FileError& error);
  void skip(const Path& url, ItemReason reason);

  const Path home_;
  const MacStorageInsightScanner::Configuration& limits_;
  const SearchWatch& watch_;
  std::int64_t remainingPackageItems_;
  std::vector<SkippedItem> skippedItems_;
  std::vector<Path> syncedFolders_;
  std::set<Path> closed_;  ///< Folders and disks that are named among the skipped items.

  // Of the root that is being walked:
  Totals totals_;
  std::vector<Folder> folders_;
  const std::vector<Path>* leftOut_ = nullptr;
  Notes notes_ = Notes::everything;
  const RecordHandler* onRecord_ = nullptr;
  Path root_;
  Path package_;  ///< The one that is being measured, if any.
  std::vector<SkippedItem> errors_;
};
