#pragma once

#include <memory>

#include "CleanerCore/Insights/DuplicateFileGroup.h"
#include "CleanerCore/Insights/FileRecord.h"
#include "CleanerCore/Insights/MacStorageInsightScanner.h"
#include "CleanerCore/Model/SkippedItem.h"

struct DuplicateSearchResult {
  std::vector<DuplicateFileGroup> groups = {};  ///< Those that free the most come first.
  std::vector<SkippedItem> skippedItems = {};
  bool isTruncated = false;  ///< It ended at a limit.
  bool isTrimmed = false;    ///< There were more groups than the list may hold.
};

/// The SHA-256 of what a file holds, as text; nothing when anything has happened to it since `status` was
/// asked, the time is over, or the task was cancelled.
std::optional<std::string> contentDigest(const Path& file, const FileStatus& status,
                                         const SearchWatch& watch);

/// Finds those of `files` whose whole contents are the same, by SHA-256. Files that may be one and the same,
/// reached by two ways, aren't compared.
///
/// Files of one size are compared by samples first, and only what is alike there is read whole. The largest
/// sizes come first, but for those so large that a few of them could take all the time. What is too much to
/// be read whole is passed over, and any other limit ends the search; `skippedItems` names it. A file that is
/// no longer as its record says is left out, so that no group holds one whose content has changed since it
/// was read.
DuplicateSearchResult findDuplicates(const std::vector<std::shared_ptr<const FileRecord>>& files,
                                     const std::vector<Path>& syncedFolders,
                                     const MacStorageInsightScanner::Configuration& limits,
                                     const SearchWatch& watch);
