#pragma once

#include "AutoClean/AutoCleanTarget.h"
#include "AutoClean/ExcludedFolders.h"

/// Finds what Xcode keeps for projects that nobody has built for a while: the folders directly in
/// "~/Library/Developer/Xcode/DerivedData", where there is one. Only reads.
struct DerivedDataFinder {
  /// All those folders. Nothing when they can't be listed.
  static std::optional<std::set<Path>> projects();

  /// In the order of the folders' names.
  static AutoCleanSearch search(Date staleBefore, const ExcludedFolders& excluded = {});

  /// Whether a search would find the target again, unchanged.
  static bool stillQualifies(const AutoCleanTarget& target, const ExcludedFolders& excluded,
                             Date staleBefore);
};
