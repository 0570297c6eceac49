#pragma once

#include <map>
#include <vector>

#include "foundation/HostFolders.h"

/// Tells how unlikely people are to look for a file where it lies. Of several copies the one with the lowest
/// rank is worth keeping.
class LocationRanks {
 public:
  static constexpr int amongDocuments = 0;
  static constexpr int inCollection = 1;  ///< Of photos, films or songs.
  static constexpr int elsewhere = 2;
  static constexpr int passing = 3;  ///< Not of a place, but of what may go from any by itself.
  static constexpr int inDownloads = 4;
  static constexpr int amongPrograms = 5;

  /// Goes by the usual names of folders, anywhere in a path, and by what this desktop calls them.
  explicit LocationRanks(const HostFolders& host);

  int of(const Path& file) const;
  /// Whether the other file is the download as people have put it away: under the same name among documents,
  /// photos, films or songs, but not with a whole home, as in "Documents/Old laptop/Pictures".
  bool isPutAway(const Path& download, const Path& other) const;

 private:
  /// Those of all folders around the file that have one.
  std::vector<int> around(const Path& file) const;

  Path downloads_;
  std::map<std::string, int, std::less<>> byName_;
};
