/*
 * Brings the figures for a disk into a consistent state and derives the used space from them.
 * `read` asks for the volume that holds the home folder, passes its figures through `of` to
 * `make`, and then adds the volume's name and identifier.
 */
#include "TidewellUI/Session/DiskCapacitySnapshot.h"

#include <algorithm>

#include "foundation/HostFolders.h"
#include "text/Texts.h"

DiskCapacitySnapshot DiskCapacitySnapshot::make(DiskCapacitySnapshot fields) {
  // The limit must not be negative, since `std::clamp` needs its bounds in order. That is why the
  // total is fixed first and each later limit comes from figures already fixed.
  const auto upTo = [](std::int64_t limit, std::int64_t bytes) {
    return std::clamp<std::int64_t>(bytes, 0, limit);
  };
  fields.totalBytes = std::max<std::int64_t>(0, fields.totalBytes);
  fields.freeBytes = upTo(fields.totalBytes, fields.freeBytes);
  if (fields.immediatelyFreeBytes)
    fields.immediatelyFreeBytes = upTo(fields.freeBytes, *fields.immediatelyFreeBytes);
  // Reserved space gets only what free space leaves. With a total of 100, 70 free and 50 reserved,
  // reserved becomes 30 and nothing counts as used.
  fields.reservedBytes = upTo(fields.totalBytes - fields.freeBytes, fields.reservedBytes);
  fields.volumeName = trimmed(fields.volumeName);
  return fields;
}

std::optional<std::int64_t> DiskCapacitySnapshot::usedBytes() const {
  if (totalBytes <= 0) return std::nullopt;
  // A snapshot can be filled in without `make`, so the difference may fall below 0 and is cut off
  // there.
  return std::max<std::int64_t>(totalBytes - freeBytes - reservedBytes, 0);
}

DiskCapacitySnapshot DiskCapacitySnapshot::read() {
  const Path home = HostFolders().home();
  const auto space = VolumeSpace::at(home);
  if (!space) return unavailable();
  auto disk = of(*space);
  if (const auto volume = Volume::holding(home)) {
    // Trimmed here because `make` has already run, on an empty name. Without a volume, the figures
    // stand and the name and identifier stay empty.
    disk.volumeName = trimmed(volume->name);
    disk.volumeIdentifier = volume->identifier();
  }
  return disk;
}

DiskCapacitySnapshot DiskCapacitySnapshot::of(const VolumeSpace& space) {
  return make({.totalBytes = space.totalBytes,
               .freeBytes = space.freeBytes,
               // This system keeps nothing that it would clear up by itself.
               .immediatelyFreeBytes = space.freeBytes,
               .reservedBytes = space.reservedBytes});
}
