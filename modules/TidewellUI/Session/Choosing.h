#pragma once

#include <algorithm>
#include <set>
#include <string>
#include <vector>

/// Chooses all of `ids`, or none when all of them are chosen.
inline void toggleAll(std::set<std::string>& chosen, const std::vector<std::string>& ids) {
  const bool areAllChosen =
      std::ranges::all_of(ids, [&](const std::string& id) { return chosen.contains(id); });
  for (const std::string& id : ids) {
    if (areAllChosen) {
      chosen.erase(id);
    } else {
      chosen.insert(id);
    }
  }
}
