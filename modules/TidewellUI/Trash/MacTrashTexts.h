#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "TidewellUI/Language/AppLanguage.h"

// The words about deleting from the Trash. Sizes within them come from `inlineSizeText`.

/// A size for use within a sentence: "at least 2 GB" when it's the least that it can be.
std::string inlineSizeText(std::int64_t bytes, bool isLowerBound, AppLanguage language);

std::string deleteMovedItemsQuestion(std::int64_t count, std::string_view size, AppLanguage language);
std::string emptyTrashQuestion(std::int64_t count, std::string_view size, AppLanguage language);
std::string deviceBackupWarningText(std::int64_t count, AppLanguage language);
