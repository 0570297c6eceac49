#pragma once

#include <vector>

#include "foundation/HostFolders.h"

/// Tells how unlikely people are to look for a file where it lies. Of several copies the one with the lowest
/// rank is worth keeping.
class LocationRanks {
 public:
  static constexpr int amongDocuments = 0;
  static constexpr int inCollection = 1;  ///< Of photos, films or songs.
  static constexpr int elsewhere = 2;  ///< In no such folder. Only downloads and programs' data rank below.

  /// Goes by the usual names of folders, anywhere in a path, and by what this desktop calls them.
  explicit LocationRanks(const HostFolders& host);

  /// Of each such folder around the file. The first one decides.
  std::vector<int> of(const Path& url) const;

 private:
  struct Place {
    std::string_view usualName;  ///< Empty for one that goes by its folder alone.
    Path folder;
    int rank;
  };
  std::vector<Place> places_;
};
