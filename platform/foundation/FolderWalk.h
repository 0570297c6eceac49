#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "foundation/Descriptor.h"
#include "foundation/FileStatus.h"
#include "foundation/FolderNames.h"

class HeldItem;

/// What a walk does after something that it could not read.
enum class AfterError { goOn, stop };

struct FolderWalkOptions {
  bool skipsHidden = false;           ///< Leaves out names that begin with "." and all below them.
  bool skipsPackageContents = false;  ///< Hands packages out (see `isPackageName`), but nothing in them.
  bool isShallow = false;             ///< Stays with what lies directly in the folder.
  /// Goes on below mount points and into subvolumes. Without it they are handed out, and what they
  /// show is left alone: it may lie on a machine that is off, and asking for it would never end.
  bool entersOtherVolumes = false;
  /// Asked about every folder that the other options let the walk into, with its path and level, when it
  /// is read: with several threads on any of them, side by side. What it refuses is never looked into.
  std::function<bool(const Path& folder, int level)> enters = {};
  /// With more than one, folders are read ahead side by side. The entries and their order stay the
  /// same, but folders may be looked into that the caller goes on to skip. Where nobody waits for the walk, a
  /// disk that turns is read by one.
  int threads = 1;
  /// Told of every folder or item that could not be read, on the caller's thread, between two entries.
  /// Without it the walk goes on.
  std::function<AfterError(const FileError&)> onError = {};
};

/// Goes through everything below a folder: each folder before its contents, and its contents before
/// whatever comes after it.
///
///     auto walk = FolderWalk::of(folder, {.skipsHidden = true, .onError = remember});
///     if (!walk) return std::unexpected(walk.error());
///     for (FolderWalk::Entry& entry : *walk) {
///       if (isCancelled()) break;
///       if (isProtected(entry.path())) {
///         entry.skipDescendants();
///       } else {
///         bytes += entry.status().allocatedSize;
///       }
///     }
///
/// Links are handed out and never followed, even when somebody puts one in the way meanwhile. What
/// vanishes during the walk is left out. Any depth will do, also where paths are longer than the
/// system takes in one piece.
class FolderWalk {
  struct State;

 public:
  class Entry {
   public:
    /// Raw bytes, followed by a zero byte; good until the next entry.
    std::string_view name() const { return name_; }
    /// The path of the walked folder as it was given, and the names from there.
    Path path() const;
    /// The names of all that lies beside it, also of what the walk leaves out.
    const FolderNames& namesAround() const;
    /// The item itself, a link included.
    const FileStatus& status() const { return *status_; }
    /// 1 for what lies directly in the walked folder.
    int level() const { return level_; }
    /// True for a mount point, for a subvolume and for all below them.
    bool isOnOtherVolume() const { return isOnOtherVolume_; }

    /// Leaves out what is below this entry.
    void skipDescendants() { isToBeEntered_ = false; }

   private:
    friend class FolderWalk;
    const FolderWalk::State* walk_ = nullptr;
    std::string_view name_;
    const FileStatus* status_ = nullptr;
    int level_ = 0;
    bool isOnOtherVolume_ = false;
    bool isToBeEntered_ = false;
  };

  /// As many as read side by side without getting in each other's way.
  static constexpr int mostThreads = 8;

  /// Fails when `folder` is missing, unreadable or no folder. A link to a folder is none.
  static std::expected<FolderWalk, FileError> of(const Path& folder, FolderWalkOptions options = {});
  /// The same for a folder that is held, wherever it is now.
  static std::expected<FolderWalk, FileError> of(const HeldItem& folder, FolderWalkOptions options = {});
  FolderWalk(FolderWalk&&) noexcept;
  FolderWalk& operator=(FolderWalk&&) noexcept;
  /// A walk can end anywhere.
  ~FolderWalk();

  /// The next entry, or null at the end.
  Entry* next() { return nextBelow(0); }
  /// The next entry of a level deeper than `level`, or null when the walk comes back there first. `next`
  /// goes on from there:
  ///
  ///     while (FolderWalk::Entry* item = walk.next())
  ///       while (FolderWalk::Entry* inside = walk.nextBelow(1)) …
  Entry* nextBelow(int level);
  /// Leaves out everything that would come before the walk is back at `level`.
  void returnTo(int level);

  class Iterator {
   public:
    Entry& operator*() const { return *entry_; }
    Iterator& operator++() {
      entry_ = walk_->next();
      return *this;
    }
    bool operator==(std::default_sentinel_t) const { return !entry_; }

   private:
    friend class FolderWalk;
    explicit Iterator(FolderWalk* walk) : walk_(walk), entry_(walk->next()) {}
    FolderWalk* walk_;
    Entry* entry_;
  };
  Iterator begin() { return Iterator(this); }
  std::default_sentinel_t end() const { return {}; }

 private:
  static std::expected<FolderWalk, FileError> of(Descriptor folder, const Path& path,
                                                 FolderWalkOptions options);
  explicit FolderWalk(std::unique_ptr<State> state);
  std::unique_ptr<State> state_;
};
