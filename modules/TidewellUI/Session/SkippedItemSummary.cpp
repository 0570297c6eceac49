#include "TidewellUI/Session/SkippedItemSummary.h"

#include <algorithm>

#include "CleanerCore/Scan/StorageScannerSkipReason.h"

using Kind = SkippedItemSafetySummary::Bucket::Kind;

namespace {

using namespace StorageScannerSkipReason;

constexpr std::pair<std::string_view, Kind> kinds[] = {
    {protectedUserDataPath, Kind::protectedData},
    {containsProtectedUserData, Kind::protectedData},
    {recentlyModified, Kind::recentWork},
    {symbolicLinkSkipped, Kind::symbolicLinks},
    {couldNotEnumerateFolder, Kind::accessOrMetadata},
    {couldNotEnumeratePackage, Kind::accessOrMetadata},
    {customFolderAccessRefused, Kind::accessOrMetadata},
    {homeFolderAccessRefused, Kind::accessOrMetadata},
    {emptyItem, Kind::emptyOrMissing},
    {folderDoesNotExist, Kind::emptyOrMissing},
    {folderInventoryLimitExceeded, Kind::scanBudget},
    {duplicateHashBudgetExceeded, Kind::scanBudget},
    {duplicateFingerprintBudgetExceeded, Kind::scanBudget},
    {scanRootIsNotCandidate, Kind::scanRootBoundary},
};

}  // namespace

Kind skippedItemKind(std::string_view reason) {
  const auto found = std::ranges::find(kinds, reason, &std::pair<std::string_view, Kind>::first);
  return found == std::end(kinds) ? Kind::other : found->second;
}

SkippedItemSafetySummary summarizeSkippedItems(const std::vector<SkippedItem>& items) {
  SkippedItemSafetySummary summary = {.totalCount = std::ssize(items)};
  for (const Kind kind : allCases<Kind>()) {
    const auto count =
        std::ranges::count(items, kind, [](const SkippedItem& item) { return skippedItemKind(item.reason); });
    if (count > 0) summary.buckets.push_back({kind, count});
  }
  return summary;
}
