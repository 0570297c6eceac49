#include "AutoClean/ExcludedFolders.h"

#include <algorithm>

#include "AutoClean/CanonicalFolderPath.h"

ExcludedFolders::ExcludedFolders(const std::set<std::string>& folders) {
  for (const std::string& folder : folders) {
    const auto canonical = canonicalFolderPath(Path(folder));
    if (canonical) folders_.insert({Path(folder).standardized(), *canonical});
  }
}

bool ExcludedFolders::hold(const Path& place) const {
  return std::ranges::any_of(folders_, [&](const Path& folder) { return folder.holds(place); });
}

bool ExcludedFolders::touch(const Path& place) const {
  return hold(place)
         || std::ranges::any_of(folders_, [&](const Path& folder) { return place.holds(folder); });
}
