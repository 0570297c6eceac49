/*
 * Sorts the reports of a check once, so that a changed selection needs no new search. The
 * constructor fills the candidates of each group and a projection with nothing chosen. Each call
 * of `projection` copies that and adds the chosen sizes, leaving the stored one as it was. The
 * steps of the constructor build on each other: rows need the candidates of their group, and the
 * total and its bound need the rows.
 */
#include "TidewellUI/Check/MacCheckFindings.h"

#include <algorithm>

#include "CleanerCore/Insights/MacStorageInsightReport.h"
#include "CleanerCore/Safety/StoragePlaces.h"
#include "CleanerCore/Scan/DeviceFileRootMatch.h"
#include "TidewellUI/Check/MacCheckCandidates.h"

namespace {

std::optional<MacCheckCustomFolderRow> customFolderRow(const ScanReport& report) {
  const MacCheckCandidates found = checkCandidates(report, CleanupCategory::customFolder);
  if (found.empty()) return std::nullopt;
  return MacCheckCustomFolderRow{totalBytes(found), checkBound(found, report)};
}

}  // namespace

MacCheckFindings::MacCheckFindings(std::shared_ptr<const ScanReport> report,
                                   const MacStorageInsightReport* insights,
                                   MacAppCacheLookState appCacheLookState)
    : report_(std::move(report)), appCacheLookState_(appCacheLookState) {
  const bool hasLooked = appCacheLookState == MacAppCacheLookState::looked;
  // Each group gets an entry, even an empty one, since `candidates` uses the enumerator's value as
  // the index.
  for (const MacCheckBundle bundle : allCases<MacCheckBundle>()) {
    // Until the look at app caches is done their list stays empty, so none of them can count as
    // chosen.
    const bool isShown = hasLooked || bundle != MacCheckBundle::appCaches;
    candidates_.push_back(checkCandidates(*report_, [&](const CleanupCandidate& candidate) {
      return isShown && checkBundle(candidate) == bundle;
    }));
    if (const auto row = uncheckedRow(bundle)) unchecked_.bundleRows.push_back(*row);
  }
  unchecked_.fileRows = MacCheckRow::insightRows(insights);
  unchecked_.customFolderRow = customFolderRow(*report_);
  unchecked_.deviceRows = MacCheckDeviceFileRow::rows(*report_);
  unchecked_.foundBytes = saturatingTotal(unchecked_.bundleRows,
                                          [](const MacCheckBundleRow& row) { return row.bytes.value_or(0); });
  unchecked_.isFoundBytesLowerBound = isFoundBytesLowerBound();
}

std::optional<MacCheckBundleRow> MacCheckFindings::uncheckedRow(MacCheckBundle bundle) const {
  MacCheckBundleRow row = {.id = bundle};
  bool isUnread = false;
  if (bundle == MacCheckBundle::appCaches) {
    row.lookState = appCacheLookState_;
    // The row stays without bytes, which keeps a look that hasn't finished apart from one that
    // found nothing.
    if (appCacheLookState_ != MacAppCacheLookState::looked) return row;
    isUnread = std::ranges::any_of(report_->skippedItems, [folders = HostFolders()](const SkippedItem& item) {
      return isAccessProblem(item.cause) && StoragePlaces::isInAppContainers(item.url, folders);
    });
  }
  const MacCheckCandidates& found = candidates(bundle);
  // Unread containers keep the row of the app caches even with no candidates, then with 0 bytes as
  // a lower bound.
  if (found.empty() && !isUnread) return std::nullopt;
  row.bytes = totalBytes(found);
  row.bound = isUnread ? MacCheckBound::lowerBound : checkBound(found, *report_);
  return row;
}

bool MacCheckFindings::isFoundBytesLowerBound() const {
  if (appCacheLookState_ != MacAppCacheLookState::looked || !report_->hasCompletedScan) return true;
  const bool hasLowerBound = std::ranges::any_of(unchecked_.bundleRows, [](const MacCheckBundleRow& row) {
    return row.bound == MacCheckBound::lowerBound;
  });
  // Unread device folders don't count, because the total covers the groups alone and the device
  // rows have bounds of their own.
  return hasLowerBound || std::ranges::any_of(report_->skippedItems, [](const SkippedItem& item) {
           return isAccessProblem(item.cause) && !DeviceFileRootMatch::isInsideDeviceFileRoot(item.url);
         });
}

MacCheckBundleProjection MacCheckFindings::projection(const std::set<std::string>& selection) const {
  MacCheckBundleProjection result = unchecked_;
  for (MacCheckBundleRow& row : result.bundleRows) {
    const auto choice = MacCheckChoice::of(candidates(row.id), selection, *report_);
    row.selection = choice.selection;
    row.checkedBytes = choice.bytes;
    // A candidate belongs to at most one group, so no size is added twice.
    result.checkedBytes = saturatingSum(result.checkedBytes, choice.bytes);
    result.isCheckedBytesLowerBound |= choice.isLowerBound;
  }
  return result;
}

std::optional<MacCheckBundleRow> MacCheckFindings::row(MacCheckBundle bundle) const {
  const auto found = std::ranges::find(unchecked_.bundleRows, bundle, &MacCheckBundleRow::id);
  return found == unchecked_.bundleRows.end() ? std::nullopt : std::optional(*found);
}

const MacCheckCandidates& MacCheckFindings::candidates(MacCheckBundle bundle) const {
  return candidates_.at(static_cast<size_t>(bundle));
}

MacCheckCandidates MacCheckFindings::candidates() const {
  // Largest first within each group, but not across them: the groups follow one another.
  MacCheckCandidates all;
  for (const MacCheckCandidates& group : candidates_) all.insert(all.end(), group.begin(), group.end());
  return all;
}
