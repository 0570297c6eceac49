/*
 * Reads the disk and the system into one value: `capture` passes the raw figures through `make`,
 * and the fractions rest on the bounds it sets.
 */
#include "TidewellUI/MenuBar/TidewellMenuBarStatusSnapshot.h"

#include <algorithm>

#include "TidewellUI/Session/DiskCapacitySnapshot.h"

namespace {

// A total of 0 gives 0 rather than a division by zero.
double fraction(std::int64_t part, std::int64_t total) {
  return total > 0 ? static_cast<double>(part) / static_cast<double>(total) : 0;
}

}  // namespace

TidewellMenuBarStatusSnapshot TidewellMenuBarStatusSnapshot::make(TidewellMenuBarStatusSnapshot fields) {
  // The order matters, as each limit uses the figure trimmed before it. With total 100, free 70
  // and reserved 50, the reserved part becomes 30 and the used part 0, not -20.
  fields.diskTotalBytes = std::max<std::int64_t>(fields.diskTotalBytes, 0);
  fields.diskFreeBytes = std::clamp<std::int64_t>(fields.diskFreeBytes, 0, fields.diskTotalBytes);
  fields.diskReservedBytes =
      std::clamp<std::int64_t>(fields.diskReservedBytes, 0, fields.diskTotalBytes - fields.diskFreeBytes);
  return fields;
}

TidewellMenuBarStatusSnapshot TidewellMenuBarStatusSnapshot::capture() {
  const DiskCapacitySnapshot disk = DiskCapacitySnapshot::read();
  return make({.capturedAt = Date::now(),
               .diskTotalBytes = disk.totalBytes,
               .diskFreeBytes = disk.freeBytes,
               .diskReservedBytes = disk.reservedBytes,
               .systemSnapshot = SystemResourceSnapshot::capture()});
}

double TidewellMenuBarStatusSnapshot::diskUsedFraction() const {
  return fraction(diskUsedBytes(), diskTotalBytes);
}
double TidewellMenuBarStatusSnapshot::diskFreeFraction() const {
  return fraction(diskFreeBytes, diskTotalBytes);
}
