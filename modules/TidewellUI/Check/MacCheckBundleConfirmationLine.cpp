#include "TidewellUI/Check/MacCheckBundleConfirmationLine.h"

#include <map>

std::vector<MacCheckBundleConfirmationLine> MacCheckBundleConfirmationLine::lines(
    const MacCheckCandidates& moved, const ScanReport& report) {
  std::map<MacCheckBundle, MacCheckBundleConfirmationLine> lines;
  for (const CleanupCandidate* item : moved) {
    const CleanupCandidate& candidate = *item;
    const auto bundle = checkBundle(candidate);
    if (!bundle) return {};
    const bool isLowerBound = report.isSizeLowerBound(candidate);
    auto& line = lines[*bundle];
    line.bundle = *bundle;
    line.bytes = saturatingSum(line.bytes, candidate.sizeBytes);
    line.isLowerBound |= isLowerBound;
    line.includesChangedToday |= !isInUse(candidate) && hasChangedToday(candidate, report.scannedAt);
    line.includesUnreadOrUnknownAge |=
        !candidate.isSelectedByDefault && (isLowerBound || !candidate.lastModified);
  }
  std::vector<MacCheckBundleConfirmationLine> inOrder;
  for (const auto& [bundle, line] : lines) inOrder.push_back(line);
  return inOrder;
}
