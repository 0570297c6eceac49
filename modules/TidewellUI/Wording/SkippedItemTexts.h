#pragma once

#include <cstdint>
#include <string>

#include "TidewellUI/Wording/TidewellCopy.h"
#include "foundation/Path.h"

// The words about what a scan left alone, and about access that it lacked.

/// A path as lists of skipped items show it: with "~" for the home folder, and only the folder for whatever
/// lies among the backups and updates of phones.
std::string tildeAbbreviatedPath(const Path& url);

/// "3 device items".
std::string deviceItemCountText(std::int64_t count, const TidewellCopy& copy);
/// Below a list that isn't shown whole.
std::string moreSkippedItemsText(std::int64_t count, const TidewellCopy& copy);

std::string skippedForPermissionText(std::int64_t count, const TidewellCopy& copy);
/// What to do about `skipCount` items that couldn't be read, or when nothing was found without any.
std::string permissionSkipGuidance(std::int64_t skipCount, bool hasCustomFolders, const TidewellCopy& copy);
/// The same for settings, where nobody has just looked at what was skipped.
std::string permissionEvidenceSummary(std::int64_t skipCount, bool hasCustomFolders,
                                      const TidewellCopy& copy);
