#pragma once

#include <algorithm>
#include <set>
#include <string>
#include <vector>

/// Chooses the `offered` ones, or none of `ids` when all of those are chosen.
inline void toggle(std::set<std::string>& chosen, const std::vector<std::string>& offered,
                   const std::vector<std::string>& ids) {
  if (std::ranges::all_of(offered, [&](const std::string& id) { return chosen.contains(id); })) {
    for (const std::string& id : ids) chosen.erase(id);
  } else {
    chosen.insert(offered.begin(), offered.end());
  }
}

/// Chooses all of `ids`, or none when all of them are chosen.
inline void toggleAll(std::set<std::string>& chosen, const std::vector<std::string>& ids) {
  toggle(chosen, ids, ids);
}
