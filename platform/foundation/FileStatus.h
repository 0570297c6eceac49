#pragma once

#include <cstdint>
#include <expected>
#include <optional>

#include "foundation/Date.h"
#include "foundation/FileError.h"
#include "foundation/Path.h"

/// What the system says about one item, asked with a single call.
struct FileStatus {
  enum class Kind { file, folder, link, other };

  Kind kind = Kind::other;
  std::int64_t size = 0;           ///< Bytes of content. Folders have no size: theirs is 0.
  std::int64_t allocatedSize = 0;  ///< Bytes taken on the disk; 0 for a folder, too.
  std::uint32_t linkCount = 0;     ///< Names that a file has.
  std::uint32_t permissions = 0;   ///< The bits that `chmod` sets, such as 0644.
  std::uint32_t owner = 0;
  std::uint32_t group = 0;
  std::uint64_t inode = 0;
  /// The device and the mount the item was reached through. Both are good for this run only: to
  /// recognise an item later, store its `Volume::number`.
  std::uint64_t device = 0;
  std::uint64_t mount = 0;
  bool isMountPoint = false;  ///< Something is mounted here, if only another folder.
  Date modified;
  Date accessed;
  /// When it came to its place, or was last changed in any way. Unlike `modified`, nobody can set this date:
  /// what was unpacked or moved today shows it, whatever dates it brought along.
  Date changed;
  std::optional<Date> created;  ///< Not every file system keeps it.

  /// The item at `path` itself: a link is a link, wherever it leads.
  static std::expected<FileStatus, FileError> of(const Path& path);
  /// What `path` leads to once all links are followed.
  static std::expected<FileStatus, FileError> followingLinks(const Path& path);
  static std::expected<FileStatus, FileError> ofDescriptor(int descriptor);
  /// The item called `name` in an open folder; as with `of`, a link is a link.
  static std::expected<FileStatus, FileError> ofEntry(const char* name, int folder);
  /// What can be said of a mount point without touching what is mounted there.
  static FileStatus ofMountPoint() { return {.kind = Kind::folder, .isMountPoint = true}; }

  bool isFile() const { return kind == Kind::file; }
  bool isFolder() const { return kind == Kind::folder; }
  bool isLink() const { return kind == Kind::link; }
  /// It belongs to the user whose rights this program has.
  bool isOwn() const;

  /// The same file or folder, under whatever name.
  bool isSameItemAs(const FileStatus& other) const { return device == other.device && inode == other.inode; }
  /// The same item, and nobody has written to it since.
  bool isUnchangedSince(const FileStatus& earlier) const {
    return isSameItemAs(earlier) && kind == earlier.kind && size == earlier.size
           && modified == earlier.modified;
  }
  /// False beyond any mount point, one that shows a folder of the same disk included.
  bool isOnSameVolumeAs(const FileStatus& other) const {
    return device == other.device && mount == other.mount;
  }
  /// Whether this item, which lies directly in `folder`, belongs to the same volume. In layered file systems,
  /// such as those of live systems and containers, files have other device numbers than their folder.
  bool isOnVolumeOf(const FileStatus& folder) const {
    return isFolder() ? isOnSameVolumeAs(folder) : mount == folder.mount;
  }
};

/// Whether `path` leads to anything; links are followed, so a dangling one is nothing.
bool itemExists(const Path& path);
/// Whether `path` leads to a folder; links are followed.
bool folderExists(const Path& path);
/// Fails with the system's reason when this program may not put things into the folder and take them out.
std::expected<void, FileError> checkWritableFolder(const Path& path);
inline bool isWritableFolder(const Path& path) {
  return checkWritableFolder(path).has_value();
}
/// Whether `path` leads to a file that this program may run.
bool isExecutableFile(const Path& path);
