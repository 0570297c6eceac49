#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "CleanerCore/Model/ScanReport.h"
#include "TidewellUI/Wording/MacCheckBundleRow.h"

// How a check looks at what a scan found.

/// The group in which a candidate is shown; none for those that have pages of their own.
std::optional<MacCheckBundle> checkBundle(const CleanupCandidate& candidate);

/// Some candidates of a report, which has to outlive them.
using MacCheckCandidates = std::vector<const CleanupCandidate*>;

/// Those that `belongs` says yes to, the largest first; equals by their ids.
MacCheckCandidates checkCandidates(const ScanReport& report,
                                   const std::function<bool(const CleanupCandidate&)>& belongs);
MacCheckCandidates checkCandidates(const ScanReport& report, CleanupCategory category);

std::int64_t totalBytes(const MacCheckCandidates& candidates);
/// How well their total is known.
MacCheckBound checkBound(const MacCheckCandidates& candidates, const ScanReport& report);

/// What of some candidates is chosen.
struct MacCheckChoice {
  MacCheckRowSelection selection = {};
  std::int64_t bytes = 0;
  bool isLowerBound = false;

  static MacCheckChoice of(const MacCheckCandidates& candidates, const std::set<std::string>& selectedIDs,
                           const ScanReport& report);
};

/// Whether it changed within the day before the scan, or since.
bool hasChangedToday(const CleanupCandidate& candidate, Date scannedAt);

/// Whether the app whose cache it is was running during the scan.
bool isInUse(const CleanupCandidate& candidate);
