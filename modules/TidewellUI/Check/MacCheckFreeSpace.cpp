#include "TidewellUI/Check/MacCheckFreeSpace.h"

#include "TidewellUI/Wording/MacCheckTexts.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "foundation/Numbers.h"

namespace {

bool isKnown(const std::optional<DiskCapacitySnapshot>& disk) {
  return disk && disk->totalBytes > 0;
}

std::int64_t usedBytes(const DiskCapacitySnapshot& disk) {
  return disk.totalBytes - disk.freeBytes;
}

}  // namespace

MacCleanRingUsage diskUsage(const std::optional<DiskCapacitySnapshot>& disk) {
  if (!isKnown(disk)) return {};
  return {.used = shareOf(usedBytes(*disk), disk->totalBytes)};
}

MacCleanRingCentre freeSpaceCentre(const std::optional<DiskCapacitySnapshot>& disk, const TidewellCopy& copy,
                                   std::optional<std::string> below) {
  const std::string title = copy.text("남은 공간", "Free space");
  if (!isKnown(disk)) {
    const std::string unread = copy.couldNotReadText();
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
  if (!isKnown(disk)) return std::nullopt;
  return usageText(formattedByteCount(usedBytes(*disk), copy), formattedByteCount(disk->totalBytes, copy),
                   copy);
}
