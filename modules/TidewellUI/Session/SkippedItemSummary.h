#pragma once

#include "CleanerCore/Model/SkippedItem.h"
#include "TidewellUI/Wording/SkippedItemSafetySummary.h"

SkippedItemSafetySummary::Bucket::Kind skippedItemKind(ItemCause cause);

SkippedItemSafetySummary summarizeSkippedItems(const std::vector<SkippedItem>& items);

/// The items after people have gone to them: what they deleted or emptied takes up that much less room. Waits
/// for the disk.
std::vector<SkippedItem> withoutFreedRoom(std::vector<SkippedItem> items);
