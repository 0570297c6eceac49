#include "CleanerCore/Insights/LocationRanks.h"

#include <algorithm>

LocationRanks::LocationRanks(const HostFolders& host) : downloads_(host[UserFolder::downloads]) {
  using enum UserFolder;
  for (const auto& [folder, rank] : {std::pair(documents, amongDocuments),
                                     {pictures, inCollection},
                                     {movies, inCollection},
                                     {music, inCollection},
                                     {desktop, elsewhere},
                                     {downloads, inDownloads}}) {
    byName_.emplace(rawValue(folder), rank);
    byName_.emplace(host[folder].name(), rank);
  }
  byName_.emplace("Library", amongPrograms);
}

int LocationRanks::of(const Path& file) const {
  // What was unpacked or copied there may well bring "Pictures" along. It's cleared with all the rest.
  if (downloads_.holds(file)) return inDownloads;
  const auto ranks = around(file);
  return ranks.empty() ? elsewhere : std::ranges::min(ranks);
}

bool LocationRanks::isPutAway(const Path& download, const Path& other) const {
  // A folder in Downloads may be a program or a project, which needs what lies in it.
  if (download.parent() != downloads_ || download.name() != other.name()) return false;
  return around(other).size() == 1 && of(other) <= inCollection;
}

std::vector<int> LocationRanks::around(const Path& file) const {
  std::vector<int> ranks;
  for (const std::string_view name : file.components())
    if (const auto known = byName_.find(name); known != byName_.end()) ranks.push_back(known->second);
  return ranks;
}
