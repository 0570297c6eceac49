#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <tuple>

#include "foundation/Record.h"

struct FileStatus;
struct Volume;

/// What tells one file or folder from every other, as it was at one moment. Read anew and compared, it
/// says whether the item at a place is still the very one that was there before, unchanged.
///
/// Every field but the volume's name and the file's number counts, absent ones included, and dates exactly:
/// one write to a file makes another identity. Nothing else does, neither a restart nor the system writing
/// its buffers to the disk, so identities can be stored.
struct FileResourceIdentity {
  /// Opaque; the same item always has the same. Absent where the disk doesn't keep the numbers of files.
  std::optional<std::string> fileResourceIdentifier = {};
  std::optional<std::string> volumeIdentifier = {};  ///< Opaque, too.
  std::optional<std::string> volumeName = {};
  std::optional<bool> isDirectory = {};
  std::optional<std::int64_t> fileSize = {};  ///< Absent for folders.
  /// Never read here: file systems settle it some time after the write that it belongs to.
  std::optional<std::int64_t> totalFileAllocatedSize = {};
  std::optional<std::uint64_t> systemFileNumber = {};  ///< Good for this run; the identifier lasts.
  std::optional<std::uint64_t> systemNumber = {};      ///< That of the volume, `Volume::number`.
  std::optional<Date> creationDate = {};  ///< Tells a new file from an older one that had its number.
  std::optional<Date> modificationDate = {};

  /// The item at `path` itself; a link is a link. Nothing when there is none or it can't be asked.
  static std::optional<FileResourceIdentity> of(const Path& path);
  static std::optional<FileResourceIdentity> ofDescriptor(int descriptor);
  /// That of an item of which both are known already.
  static FileResourceIdentity of(const FileStatus& status, const Volume& volume);
  /// The item called `name` in an open folder.
  static std::optional<FileResourceIdentity> ofEntry(const char* name, int folder);

  /// Whether both are of one item, changed or not. Numbers of files are used again, and soon.
  bool isOfSameItemAs(const FileResourceIdentity& other) const {
    const bool hasSameNumber = systemFileNumber == other.systemFileNumber;
    const bool isUnchanged = !fileResourceIdentifier && modificationDate == other.modificationDate;
    return (hasSameNumber || isUnchanged) && systemNumber == other.systemNumber
           && creationDate == other.creationDate;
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
    // The released version noted numbers of all disks.
    const bool hasOtherNumber = fileResourceIdentifier && other.fileResourceIdentifier
                                && fileResourceIdentifier != other.fileResourceIdentifier;
    if (hasOtherNumber) return false;
    const auto lasting = [](const FileResourceIdentity& each) {
      return std::tie(each.volumeIdentifier, each.isDirectory, each.fileSize, each.totalFileAllocatedSize,
                      each.systemNumber, each.creationDate, each.modificationDate);
    };
    return lasting(*this) == lasting(other);
  }
};
