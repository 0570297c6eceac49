#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <tuple>

#include "foundation/Record.h"

struct FileStatus;
struct Volume;

/// What tells a file or folder from others at its place, as it was at one moment. Read anew and compared, it
/// says whether the item at a place is still the very one that was there before, unchanged.
///
/// Its volume, kind, size and dates count, absent ones included, and dates exactly: one write to a file makes
/// another identity. Nothing else does, neither a restart nor the system writing its buffers to the disk, so
/// identities can be stored. The file's number doesn't count: many disks keep none, and the system makes them
/// up each time such a disk is mounted.
struct FileResourceIdentity {
  std::optional<std::string> fileResourceIdentifier = {};  ///< The file's number as an opaque text.
  std::optional<std::string> volumeIdentifier = {};        ///< Opaque, too.
  std::optional<std::string> volumeName = {};
  std::optional<bool> isDirectory = {};
  std::optional<std::int64_t> fileSize = {};  ///< Absent for folders.
  /// Never read here: file systems settle it some time after the write that it belongs to.
  std::optional<std::int64_t> totalFileAllocatedSize = {};
  std::optional<std::uint64_t> systemFileNumber = {};
  std::optional<std::uint64_t> systemNumber = {};  ///< That of the volume, `Volume::number`.
  std::optional<Date> creationDate = {};  ///< Tells a new file from an older one that had its number.
  std::optional<Date> modificationDate = {};

  /// The item at `path` itself; a link is a link. Nothing when there is none or it can't be asked.
  static std::optional<FileResourceIdentity> of(const Path& path);
  static std::optional<FileResourceIdentity> ofDescriptor(int descriptor);
  /// That of an item of which both are known already.
  static FileResourceIdentity of(const FileStatus& status, const Volume& volume);
  /// The item called `name` in an open folder.
  static std::optional<FileResourceIdentity> ofEntry(const char* name, int folder);

  /// Whether both are of one item, changed or not. One that was changed is known by its number alone, so not
  /// on every disk.
  bool isOfSameItemAs(const FileResourceIdentity& other) const {
    return *this == other
           || (systemFileNumber == other.systemFileNumber && systemNumber == other.systemNumber
               && creationDate == other.creationDate);
  }

  static constexpr auto fields() {
    return recordFields(field("fileResourceIdentifier", &FileResourceIdentity::fileResourceIdentifier),
                        field("volumeIdentifier", &FileResourceIdentity::volumeIdentifier),
                        field("volumeName", &FileResourceIdentity::volumeName),
                        field("isDirectory", &FileResourceIdentity::isDirectory),
                        field("fileSize", &FileResourceIdentity::fileSize),
                        field("totalFileAllocatedSize", &FileResourceIdentity::totalFileAllocatedSize),
                        field("systemFileNumber", &FileResourceIdentity::systemFileNumber),
                        field("systemNumber", &FileResourceIdentity::systemNumber),
                        field("creationDate", &FileResourceIdentity::creationDate),
                        field("modificationDate", &FileResourceIdentity::modificationDate));
  }
  /// A volume is called after the folder where it's mounted: that of a home changes with the login name.
  bool operator==(const FileResourceIdentity& other) const {
    const auto lasting = [](const FileResourceIdentity& each) {
      return std::tie(each.volumeIdentifier, each.isDirectory, each.fileSize, each.totalFileAllocatedSize,
                      each.systemNumber, each.creationDate, each.modificationDate);
    };
    return lasting(*this) == lasting(other);
  }
};
