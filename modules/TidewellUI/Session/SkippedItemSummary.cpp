#include "TidewellUI/Session/SkippedItemSummary.h"

#include <algorithm>

#include "foundation/FileStatus.h"

using Kind = SkippedItemSafetySummary::Bucket::Kind;

Kind skippedItemKind(ItemCause cause) {
  switch (cause) {
    case ItemCause::protectedData:
      return Kind::protectedData;
    case ItemCause::underVersionControl:
      return Kind::underVersionControl;
    case ItemCause::recentlyModified:
    case ItemCause::writtenBySession:
      return Kind::recentWork;
    case ItemCause::symbolicLink:
      return Kind::symbolicLinks;
    case ItemCause::noAccess:
    case ItemCause::closedFolder:
    case ItemCause::folderNotGranted:
    case ItemCause::unreadable:
      return Kind::accessOrMetadata;
    case ItemCause::empty:
    case ItemCause::missing:
      return Kind::emptyOrMissing;
    case ItemCause::tooLarge:
    case ItemCause::notCompared:
    case ItemCause::noTime:
      return Kind::scanBudget;
    case ItemCause::scanRoot:
      return Kind::scanRootBoundary;
    default:
      return Kind::other;
  }
}

SkippedItemSafetySummary summarizeSkippedItems(const std::vector<SkippedItem>& items) {
  SkippedItemSafetySummary summary = {.totalCount = std::ssize(items)};
  for (const Kind kind : allCases<Kind>()) {
    const auto count =
        std::ranges::count(items, kind, [](const SkippedItem& item) { return skippedItemKind(item.cause); });
    if (count > 0) summary.buckets.push_back({kind, count});
  }
  return summary;
}

std::vector<SkippedItem> withoutFreedRoom(std::vector<SkippedItem> items) {
  for (SkippedItem& item : items) {
    if (item.sizeBytes == 0) continue;
    const auto now = FileStatus::of(item.url);
    if (!now && now.error().isMissing()) item.sizeBytes = 0;
    if (now && now->isFile()) item.sizeBytes = std::min(item.sizeBytes, now->allocatedSize);
  }
  return items;
}
