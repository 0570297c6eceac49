#pragma once

#include "CleanerCore/Model/SkippedItem.h"
#include "TidewellUI/Wording/SkippedItemSafetySummary.h"

SkippedItemSafetySummary::Bucket::Kind skippedItemKind(ItemCause cause);

SkippedItemSafetySummary summarizeSkippedItems(const std::vector<SkippedItem>& items);
