#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "TidewellUI/Wording/TidewellCopy.h"

// The words about deleting from the Trash. Sizes within them come from `inlineSizeText`.

/// A size for use within a sentence: "at least 2 GB" when it's the least that it can be.
std::string inlineSizeText(std::int64_t bytes, bool isLowerBound, const TidewellCopy& copy);

std::string deleteMovedItemsQuestion(std::int64_t count, std::string_view size, const TidewellCopy& copy);
std::string emptyTrashQuestion(std::int64_t count, std::string_view size, const TidewellCopy& copy);
std::string deviceBackupWarningText(std::int64_t count, const TidewellCopy& copy);
