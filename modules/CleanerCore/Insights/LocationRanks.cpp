#include "CleanerCore/Insights/LocationRanks.h"

#include <algorithm>

LocationRanks::LocationRanks(const HostFolders& host) {
  using enum UserFolder;
  constexpr std::pair<UserFolder, int> ranks[] = {{documents, amongDocuments}, {pictures, inCollection},
                                                  {movies, inCollection},      {music, inCollection},
                                                  {desktop, elsewhere},        {downloads, 3}};
  // What was unpacked or copied there may well bring "Pictures" along. It's cleared with all the rest.
  places_.push_back({{}, host[downloads], 3});
  for (const auto& [folder, rank] : ranks) places_.push_back({rawValue(folder), host[folder], rank});
  places_.push_back({"Library", host.home() / "Library", 4});
}

std::vector<int> LocationRanks::of(const Path& url) const {
  const Path file = url.standardized();
  const auto names = file.components();
  std::vector<int> ranks;
  for (const Place& place : places_)
    if (std::ranges::find(names, place.usualName) != names.end() || place.folder.holds(file))
      ranks.push_back(place.rank);
  if (ranks.empty()) ranks.push_back(elsewhere);
  return ranks;
}
