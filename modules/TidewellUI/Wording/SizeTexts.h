#pragma once

#include <cstdint>
#include <string>

#include "TidewellUI/Wording/MacCheckBound.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// "1.5 GB".
std::string formattedByteCount(std::int64_t bytes, const TidewellCopy& copy);

/// A size that stands alone: "At least 1.5 GB", "Up to 1.5 GB".
std::string boundedSize(std::int64_t bytes, MacCheckBound bound, const TidewellCopy& copy);

/// The same for use within a sentence: "at least 1.5 GB".
std::string inlineSizeText(std::int64_t bytes, bool isLowerBound, const TidewellCopy& copy);

/// "120 GB free of 500 GB", of a disk.
std::string freeOfTotalText(std::int64_t freeBytes, std::int64_t totalBytes, const TidewellCopy& copy);
