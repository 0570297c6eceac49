/*
 * Turns a disk snapshot into the fill of the ring, the text at its centre and a line on usage. All
 * three go by the used bytes, so a missing snapshot and one without that figure are treated alike.
 */
#include "TidewellUI/Check/MacCheckFreeSpace.h"

#include "TidewellUI/Wording/MacCheckTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "foundation/Numbers.h"

MacCleanRingUsage diskUsage(const std::optional<DiskCapacitySnapshot>& disk) {
  const auto used = disk.and_then(&DiskCapacitySnapshot::usedBytes);
  if (!used) return {};
  // Used bytes can only come from a snapshot that is there, so reading through `disk` is valid
  // here.
  return {.used = shareOf(*used, disk->totalBytes)};
}

MacCleanRingCentre freeSpaceCentre(const std::optional<DiskCapacitySnapshot>& disk, const TidewellCopy& copy,
                                   std::optional<std::string> below) {
  const std::string title = copy.text("남은 공간", "Free space");
  if (!disk.and_then(&DiskCapacitySnapshot::usedBytes)) {
    const std::string unread = copy.couldNotReadText();
    // The label says in words that the size couldn't be read, which the dash alone wouldn't tell a
    // listener.
    return {
        .top = title, .value = "—", .accessibilityLabel = title + std::string(copy.listSeparator()) + unread};
  }
  const std::string size = formattedByteCount(disk->freeBytes, copy);
  std::vector<std::string> more;
  if (below) more.push_back(*below);
  return {.top = title,
          .value = size,
          .bottom = below,
          .accessibilityLabel = joinedCheckLine(title, size, more, copy)};
}

std::optional<std::string> diskUsageText(const std::optional<DiskCapacitySnapshot>& disk,
                                         const TidewellCopy& copy) {
  const auto used = disk.and_then(&DiskCapacitySnapshot::usedBytes);
  if (!used) return std::nullopt;
  return usageText(formattedByteCount(*used, copy), formattedByteCount(disk->totalBytes, copy), copy);
}
