#pragma once

#include <array>
#include <atomic>
#include <condition_variable>
#include <list>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <thread>
#include <vector>

#include "foundation/FolderNames.h"
#include "foundation/FolderWalk.h"

/// What `FolderWalk` is made of. To walk, `FolderWalk.h` is all there is to read.
namespace folderReading {

using Handle = std::shared_ptr<const Descriptor>;

/// Where a folder is: its name in the folder above it, up to the walked one.
struct Folder {
  Folder(std::shared_ptr<Folder> above, std::string name_, const FileStatus& status_)
      : parent(std::move(above)),
        name(std::move(name_)),
        status(status_),
        level(parent->level + 1),
        mountPoints(parent->mountPointsIn(name)) {}
  /// The walked one.
  Folder(std::string path, const FileStatus& status_, std::vector<Path> mountPoints_)
      : name(std::move(path)), status(status_), level(0), mountPoints(std::move(mountPoints_)) {}

  Path path() const;
  std::vector<Path> mountPointsIn(std::string_view folder) const;

  const std::shared_ptr<Folder> parent;  ///< None above the walked folder.
  const std::string name;                ///< The whole path of the walked folder.
  const FileStatus status;
  const int level;
  const std::vector<Path>
      mountPoints;  ///< Those below it that are to be left alone, by their paths from here.
  std::weak_ptr<const Descriptor> handle;  ///< Belongs to `OpenFolders`; the walked folder's stays open.
};

/// Opens folders, each from the one above it, and keeps the latest ones open. One that is needed
/// again later is opened again, so that no depth of nesting takes more descriptors.
class OpenFolders {
 public:
  std::expected<Handle, FileError> open(Folder& folder);

 private:
  void keep(Handle handle, Folder& folder);

  std::mutex mutex_;
  std::array<Handle, 64> latest_;
  size_t next_ = 0;
};

struct Listing;

/// What the system said about one name.
struct Item {
  Item() = default;
  Item(const char* name, const Folder& folder, const Handle& handle);

  std::expected<FileStatus, FileError> status = {};
  std::shared_ptr<Listing> below = {};  ///< When it's a folder that is being read ahead.
};

/// What lies in one folder, or in a part of it.
struct Listing {
  explicit Listing(std::shared_ptr<Folder> folder_) : folder(std::move(folder_)) {}

  /// Opens the folder and reads its names unless they are known; gives nothing when that failed.
  Handle readNames(OpenFolders& folders);

  std::shared_ptr<Folder> folder;
  std::shared_ptr<const FolderNames> allNames;
  std::span<const char* const> names;
  int error = 0;                  ///< Why there are no names.
  std::vector<Item> items;        ///< One for each name when read ahead, else just the latest.
  size_t next = 0;                ///< The first name that was not handed out yet.
  std::shared_ptr<Listing> rest;  ///< The names after these.

  // Belongs to `ReadAhead`.
  enum class State { waiting, beingRead, ready, dropped } state = State::waiting;
  std::list<std::shared_ptr<Listing>>::iterator place = {};
};

/// The rules of a walk, as each of its threads needs them.
class Rules {
 public:
  Rules(const FolderWalkOptions& options, const FileStatus& walked) : options_(options), walked_(walked) {}

  bool leavesOut(const char* name) const { return options_.skipsHidden && name[0] == '.'; }
  bool isOnOtherVolume(const FileStatus& status) const { return !status.isOnSameVolumeAs(walked_); }
  /// Whether the walk goes below the item called `name` in `folder`.
  bool enters(const Folder& folder, const char* name, const FileStatus& status) const;

 private:
  const FolderWalkOptions& options_;
  const FileStatus walked_;
};

/// Reads folders before the walk comes to them: always those first that it comes to first, and never so
/// many that much memory is taken.
class ReadAhead {
 public:
  ReadAhead(int threads, const Rules& rules, OpenFolders& folders)
      : maximumHelpers_(threads - 1), rules_(rules), folders_(folders) {}
  ~ReadAhead();

  /// The listing of the walked folder, with which everything starts.
  std::shared_ptr<Listing> add(std::shared_ptr<Folder> walked);
  /// Returns when `listing` has been read. The walk needs it now, and nothing before it any more.
  void finish(const std::shared_ptr<Listing>& listing);
  /// The walk doesn't enter `listing` after all.
  void drop(std::shared_ptr<Listing> listing);

 private:
  void addHelper();
  void wakeHelper();
  void help();
  std::shared_ptr<Listing> firstWaiting() const;
  void read(const std::shared_ptr<Listing>& listing, std::unique_lock<std::mutex>& lock);
  void readItems(Listing& listing);
  void split(Listing& listing);

  size_t maximumHelpers_;
  const Rules& rules_;
  OpenFolders& folders_;

  std::mutex mutex_;
  std::condition_variable workToDo_;
  std::condition_variable listingIsReady_;
  std::atomic<bool> isStopping_ = false;
  std::list<std::shared_ptr<Listing>> unread_;  ///< In the order in which the walk comes to them.
  size_t costOfReady_ = 0;
  size_t costOfFinished_ = 0;
  std::vector<std::thread> helpers_;
};

}  // namespace folderReading
