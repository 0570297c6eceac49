#pragma once

#include <cstdint>
#include <expected>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "foundation/Descriptor.h"
#include "foundation/Path.h"

struct FileStatus;

/// The volume that holds an item. Asking again for the same one is cheap.
struct Volume {
  /// The same after a restart and wherever the disk is plugged in or mounted next time, so that it
  /// can be stored. A folder of a volume that is mounted elsewhere on its own has a number of its own.
  std::uint64_t number = 0;
  /// What people call it: the name of the folder it is mounted at, "/" for the system's own.
  std::string name;
  Path mountPoint;
  /// The same for all folders of one file system that are mounted each on its own, and good for this run
  /// only.
  std::string device;
  bool isLocal = true;  ///< False when its files lie on another machine.
  /// False where others show files that may lie elsewhere, too: another machine, a program, or layers of
  /// folders. A file can then be found on another volume as well, and look like a second one.
  bool isDisk = true;
  /// False where a file can have several numbers at once, and look like several within the volume.
  bool tellsFilesApart = true;
  /// False where `FileStatus::changed` may be no more than the date of the content.
  bool keepsChangeDates = true;
  bool keepsOwners = true;      ///< False where all belongs to whom an option of the mount names.
  bool isCaseSensitive = true;  ///< False when "Notes" and "notes" are one file.
  bool isTurning = false;       ///< The disk has to move before it reads, as far as the system knows.
  bool givesPieces = true;      ///< False where a few bytes cost as much as the whole file.

  /// The volume of the item at `path` itself: a link lies where its folder does.
  static std::expected<Volume, FileError> holding(const Path& path);
  /// The one on which `place` lies, or would lie if it were there.
  static std::expected<Volume, FileError> around(Path place);
  static std::expected<Volume, FileError> holdingDescriptor(int descriptor);
  /// The same for an item whose status is known already.
  static std::expected<Volume, FileError> holdingDescriptor(int descriptor, const FileStatus& status);

  /// The number as a text, for records that want one.
  std::string identifier() const;

  bool operator==(const Volume&) const = default;
};

/// Where other volumes are mounted below an open folder, by their paths from there. Touches none of them,
/// since one on a machine that is off would never answer.
std::vector<Path> mountPointsBelow(int folder);

/// What is mounted at this very place, if it comes from another machine or program, and may keep whoever
/// looks into it waiting for ever. What is mounted there after it has another name. Doesn't touch it.
std::optional<std::string> doubtfulMountAt(const Path& place);
/// Where such things are mounted on the way to `path`, going by its names alone. Touches none of them.
std::vector<Path> doubtfulMountPoints(const Path& path);

/// Whether a disk that is mounted at every start, at `place` or around it, isn't there now.
bool isDiskMissingAt(const Path& place);

/// What people call the disks that hold these places, but for the one of `home`. Goes by the mounts alone,
/// and touches none of them.
std::set<std::string> otherDisksHolding(const std::set<Path>& places, const Path& home);

/// Has the disk that holds `folder` keep what was just moved into it, out of it or deleted there, and count
/// the room as free. Left to themselves, disks do so some seconds later, and btrfs and XFS after half a
/// minute. What is written on another disk meanwhile is kept at once, and on btrfs a file on the same one as
/// well.
void settleChanges(const Path& folder);
/// The same for an open folder. False when the disk can't: one that was taken away has forgotten what it
/// hadn't stored yet, and goes on showing it until it's unmounted.
bool settleChanges(const Descriptor& folder);
/// Has the disks keep the names in these folders. Some disks store each folder on its own: with only the
/// other one stored, a thing that was moved here would be in neither after a power cut.
void settleNames(const std::set<Path>& folders);

/// How full a volume is, read anew each time.
struct VolumeSpace {
  std::int64_t totalBytes = 0;
  std::int64_t freeBytes = 0;      ///< What an ordinary user may still write.
  std::int64_t reservedBytes = 0;  ///< Free as well, but kept back for the system.

  /// The volume that `path` leads to.
  static std::expected<VolumeSpace, FileError> at(const Path& path);
  /// The disks that hold the items at `places`, each counted once. What is missing lies on none.
  static VolumeSpace ofDisksHolding(const std::vector<Path>& places);

  bool operator==(const VolumeSpace&) const = default;
};
