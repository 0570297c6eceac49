#pragma once

#include <optional>

#include "TidewellUI/Page/MacCleanRingContent.h"
#include "TidewellUI/Session/DiskCapacitySnapshot.h"
#include "TidewellUI/Wording/TidewellCopy.h"

// How full the disk is, on the clean card. Without figures it says that they couldn't be read.

MacCleanRingUsage diskUsage(const std::optional<DiskCapacitySnapshot>& disk);

/// The free space as the card's value; `below` stands under it.
MacCleanRingCentre freeSpaceCentre(const std::optional<DiskCapacitySnapshot>& disk, const TidewellCopy& copy,
                                   std::optional<std::string> below = {});

/// "357 GB of 500 GB used".
std::optional<std::string> diskUsageText(const std::optional<DiskCapacitySnapshot>& disk,
                                         const TidewellCopy& copy);
