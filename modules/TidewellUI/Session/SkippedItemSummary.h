#pragma once

#include <string_view>

#include "CleanerCore/Model/SkippedItem.h"
#include "TidewellUI/Wording/SkippedItemSafetySummary.h"

/// Why something was left alone, by the exact text of the reason.
SkippedItemSafetySummary::Bucket::Kind skippedItemKind(std::string_view reason);

SkippedItemSafetySummary summarizeSkippedItems(const std::vector<SkippedItem>& items);
