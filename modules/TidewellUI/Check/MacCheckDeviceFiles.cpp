/*
 * Tells what a scan found of device backups and device software updates. Candidates are matched by
 * category, and skipped items by the device file root that their path falls under. A row joins
 * both: the candidates give the bytes, and the unread places help decide whether these are exact.
 */
#include "TidewellUI/Check/MacCheckDeviceFiles.h"

#include <algorithm>

#include "CleanerCore/Scan/DeviceFileRootMatch.h"

namespace {

/// What of the folders of this kind could not be read.
std::vector<DeviceFileRootMatch> unreadParts(MacDeviceFileKind kind, const ScanReport& report) {
  std::vector<DeviceFileRootMatch> parts;
  for (const SkippedItem& item : report.skippedItems) {
    if (!isAccessProblem(item.cause)) continue;
    const auto match = DeviceFileRootMatch::match(item.url);
    if (match && match->category == categoryOf(kind)) parts.push_back(*match);
  }
  return parts;
}

}  // namespace

CleanupCategory categoryOf(MacDeviceFileKind kind) {
  return kind == MacDeviceFileKind::backups ? CleanupCategory::deviceBackups
                                            : CleanupCategory::deviceSoftwareUpdates;
}

std::optional<MacCheckDeviceFileRow> MacCheckDeviceFileRow::of(MacDeviceFileKind kind,
                                                               const ScanReport& report) {
  const MacCheckCandidates found = deviceFileCandidates(kind, report);
  const std::vector<DeviceFileRootMatch> unread = unreadParts(kind, report);
  if (!found.empty()) {
    // The total is exact just when nothing of this kind went unread and no found candidate has a
    // size that is itself a lower bound.
    const bool isWhole = unread.empty() && std::ranges::none_of(found, [&](const CleanupCandidate* each) {
                           return report.isSizeLowerBound(*each);
                         });
    return MacCheckDeviceFileRow{kind, totalBytes(found),
                                 isWhole ? MacCheckBound::exact : MacCheckBound::lowerBound};
  }
  // A folder that can't be opened at all mostly holds nothing.
  if (std::ranges::all_of(unread, &DeviceFileRootMatch::isRootItself)) return std::nullopt;
  // Something within a root couldn't be read, so the row exists without bytes. With no unread
  // places at all the check above holds too, as it does for an empty list, and there is no row.
  return MacCheckDeviceFileRow{.id = kind, .bound = MacCheckBound::lowerBound};
}

std::vector<MacCheckDeviceFileRow> MacCheckDeviceFileRow::rows(const ScanReport& report) {
  std::vector<MacCheckDeviceFileRow> rows;
  for (const MacDeviceFileKind kind : allCases<MacDeviceFileKind>())
    if (const auto present = of(kind, report)) rows.push_back(*present);
  return rows;
}

MacCheckCandidates deviceFileCandidates(MacDeviceFileKind kind, const ScanReport& report) {
  return checkCandidates(report, categoryOf(kind));
}

std::int64_t recentlyModifiedDeviceFileSkipCount(MacDeviceFileKind kind, const ScanReport& report) {
  return std::ranges::count_if(report.skippedItems, [&](const SkippedItem& item) {
    if (item.cause != ItemCause::recentlyModified) return false;
    const auto match = DeviceFileRootMatch::match(item.url);
    return match && match->category == categoryOf(kind);
  });
}
