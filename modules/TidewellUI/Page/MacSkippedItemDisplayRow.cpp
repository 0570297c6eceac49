#include "TidewellUI/Page/MacSkippedItemDisplayRow.h"

#include <unordered_map>

#include "CleanerCore/Safety/ProtectedUserData.h"
#include "CleanerCore/Scan/DeviceFileRootMatch.h"
#include "TidewellUI/Wording/SkippedItemTexts.h"

namespace {

/// A line before it's put into words.
struct Entry {
  const SkippedItem* first;
  bool isFolded;
  std::int64_t itemCount = 1;
};

MacSkippedItemDisplayRow displayRow(const Entry& entry, const TidewellCopy& copy) {
  std::string reason = copy.skipReasonText(entry.first->reason);
  if (entry.isFolded) reason += " (" + deviceItemCountText(entry.itemCount, copy) + ")";
  return {tildeAbbreviatedPath(entry.first->url), std::move(reason), entry.itemCount};
}

}  // namespace

std::vector<MacSkippedItemDisplayRow> MacSkippedItemDisplayRow::rows(const std::vector<SkippedItem>& items,
                                                                     size_t limit, const TidewellCopy& copy) {
  std::vector<Entry> entries;
  std::unordered_map<std::string, size_t> placesOfFolded;
  for (const SkippedItem& item : items) {
    if (entries.size() == limit && placesOfFolded.empty()) break;  // The rest of thousands changes nothing.
    const std::optional<Path> root = DeviceFileRootMatch::rootURL(item.url);
    if (root) {
      const std::string key = standardizedLowercasedPath(*root).bytes() + "\n" + item.reason;
      const auto [known, isNew] = placesOfFolded.try_emplace(key, entries.size());
      if (!isNew) {
        if (known->second < entries.size()) ++entries[known->second].itemCount;
        continue;
      }
    }
    if (entries.size() < limit) entries.push_back({&item, root.has_value()});
  }
  std::vector<MacSkippedItemDisplayRow> rows;
  for (const Entry& entry : entries) rows.push_back(displayRow(entry, copy));
  return rows;
}
