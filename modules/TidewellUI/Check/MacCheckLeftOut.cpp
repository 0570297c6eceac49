/*
 * Puts into words what a check left out and why. `of` sorts the skipped items into three parts: a
 * few large ones by name, the places that went unread, grouped by reason, and a summary of what
 * the cleanup rules held back in added folders. `lines` then writes these parts in that order. The
 * parts are filtered from separate copies of the items, because one item may matter to more than
 * one of them.
 */
#include "TidewellUI/Check/MacCheckLeftOut.h"

#include <algorithm>
#include <fmt/ranges.h>
#include <set>
#include <span>
#include <unordered_set>

#include "TidewellUI/Session/SkippedItemSummary.h"
#include "TidewellUI/Wording/SizeTexts.h"
#include "foundation/HostFolders.h"
#include "text/Lists.h"

namespace {

using Items = std::vector<SkippedItem>;

// 100 MiB, or 104,857,600 bytes; an item of exactly that size is still named.
constexpr std::int64_t leastWorthNaming = 100 * 1024 * 1024;
constexpr size_t mostNamed = 3;

/// For which things are missing in the result that would be there otherwise.
bool isMissed(ItemCause cause) {
  return (isAccessProblem(cause) && cause != ItemCause::notCompared) || stopsEverything(cause);
}

/// What the rules for safe cleanups keep, and not what is there.
bool isHeldBack(ItemCause cause) {
  return cause == ItemCause::protectedData || cause == ItemCause::underVersionControl
         || cause == ItemCause::recentlyModified;
}

void keepEachOnce(Items& items) {
  std::unordered_set<Path> seen;
  // An insert fails for a path seen before, so the first item of a path stays, and the order of
  // the list decides which that is.
  std::erase_if(items, [&](const SkippedItem& item) { return !seen.insert(item.url).second; });
}

Items largestRecent(Items items) {
  std::erase_if(items, [](const SkippedItem& item) { return item.sizeBytes < leastWorthNaming; });
  // Sorting comes before the removal of duplicates, so the largest entry of a path survives, and
  // the cut to three comes last, so duplicates take up no place.
  std::ranges::stable_sort(items, std::greater(), &SkippedItem::sizeBytes);
  keepEachOnce(items);
  items.resize(std::min(mostNamed, items.size()));
  return items;
}

/// What lies in one of the places and has the same reason says nothing new.
void keepOutermost(Items& places) {
  std::set<std::pair<std::string, Path>> known;
  for (const SkippedItem& place : places) known.emplace(place.reason, place.url);
  std::erase_if(places, [&](const SkippedItem& place) {
    // Climbs from the parent on, so a place never removes itself, and ends at the top, which is
    // its own parent. With /a and /a/b/c skipped for one reason, the climb from /a/b/c meets /a,
    // and /a/b/c is dropped; with different reasons both stay.
    for (Path folder = place.url; folder != folder.parent();) {
      folder = folder.parent();
      if (known.contains({place.reason, folder})) return true;
    }
    return false;
  });
}

Items missingPlaces(Items items, const std::set<Path>& addedFolders) {
  std::erase_if(items, [&](const SkippedItem& item) {
    // Whatever has become of an added folder, it wasn't looked through.
    const bool isLostFolder = addedFolders.contains(item.url) && !isHeldBack(item.cause);
    return !isMissed(item.cause) && !isLostFolder;
  });
  // One item for each path comes first: its reason is then the one compared with those of the
  // folders above.
  keepEachOnce(items);
  keepOutermost(items);
  // The whole Downloads folder matters more than one of many caches.
  std::ranges::stable_sort(
      items, {}, [](const SkippedItem& item) { return std::ranges::distance(item.url.components()); });
  return items;
}

/// Those with one reason together, in the order in which the reasons come.
std::vector<Items> groupedByReason(const Items& places) {
  std::vector<Items> groups;
  for (const SkippedItem& place : places) {
    // No group is ever empty, which `front` relies on here and in `placesText`. As the places come
    // sorted by depth, the groups follow their shallowest place.
    const auto known = std::ranges::find(
        groups, place.reason, [](const Items& group) -> const std::string& { return group.front().reason; });
    if (known == groups.end()) {
      groups.push_back({place});
    } else {
      known->push_back(place);
    }
  }
  return groups;
}

std::string recentText(const SkippedItem& item, const TidewellCopy& copy) {
  const std::string path = HostFolders().abbreviated(item.url);
  const std::string size = formattedByteCount(item.sizeBytes, copy);
  // The path goes in twice, once as the name and once in the command.
  if (item.cause == ItemCause::writtenBySession)
    return copy.text(
        "{}({}): 세션에서 아직 쓰고 있어요. 비우려면 터미널에서 ‘truncate -s 0 {}’ 명령을 실행하세요.",
        "{}, {}: your session is still writing to it. To empty it, run “truncate -s 0 {}” in a terminal.",
        path, size, path);
  return copy.text("{}({}): 최근 하루 안에 바뀌어서 아직 목록에 없어요.",
                   "{}, {}: changed in the last day, so it isn't offered yet.", path, size);
}

std::string placeText(const SkippedItem& place, const TidewellCopy& copy) {
  const std::string path = HostFolders().abbreviated(place.url);
  if (place.cause == ItemCause::tooLarge)
    return copy.text("{}에는 파일이 너무 많아서 다 살펴보지 못했어요.",
                     "{} holds more files than a check can look through.", path);
  return copy.text("{}: {}", "{}: {}", path, copy.skipReasonText(place.reason));
}

std::string joined(const std::vector<std::string>& words, const TidewellCopy& copy) {
  return fmt::to_string(fmt::join(words, copy.listSeparator()));
}

/// Follows the line of a place to which the same has happened.
std::string sameText(std::span<const SkippedItem> places, const TidewellCopy& copy) {
  // Up to three places are all named. Of four, two are named and two counted; of five, two and
  // three. So the count is at least 2, and the wording needs no singular.
  const size_t named = places.size() > mostNamed ? mostNamed - 1 : places.size();
  std::vector<std::string> names;
  for (const SkippedItem& place : places.first(named)) names.push_back(HostFolders().abbreviated(place.url));
  if (named == places.size())
    return copy.text("{}도 마찬가지예요.", "The same goes for {}.", joinedWithAnd(names, copy.locale()));
  return copy.text("{} 외 {}곳도 마찬가지예요.", "The same goes for {} and {} more places.",
                   joined(names, copy), places.size() - named);
}

std::string placesText(const Items& places, const TidewellCopy& copy) {
  const SkippedItem& first = places.front();
  // All of them lie on the disk of the home, whose Trash it is.
  if (first.cause == ItemCause::trashOfAdministrator) return copy.skipReasonText(first.reason);
  std::string text = placeText(first, copy);
  // The rest share the reason of the first, so one line after it names them together.
  if (places.size() > 1) text.append("\n").append(sameText(std::span(places).subspan(1), copy));
  return text;
}

std::string inAddedFoldersText(const SkippedItemSafetySummary& summary, const TidewellCopy& copy) {
  std::vector<std::string> kinds;
  for (const auto& bucket : summary.buckets) kinds.push_back(copy.skippedBucketTitle(bucket.kind));
  return copy.text("추가한 폴더에서 그대로 둔 것: {}개({})",
                   {"Left alone in the folders you added: {} item ({})",
                    "Left alone in the folders you added: {} items ({})"},
                   summary.totalCount, joined(kinds, copy));
}

}  // namespace

MacCheckLeftOut MacCheckLeftOut::of(const ScanReport& report, const MacStorageInsightReport& insights,
                                    const std::vector<CustomScanFolder>& addedFolders) {
  std::set<Path> added;
  for (const CustomScanFolder& folder : addedFolders) added.emplace(folder.fallbackPath);
  const auto isInAdded = [&](const SkippedItem& item) {
    return std::ranges::any_of(added, [&](const Path& folder) { return folder.holds(item.url); });
  };
  Items all = report.skippedItems;
  // Among caches it's programs that mount something, such as the one that hands documents to others.
  std::erase_if(
      all, [&](const SkippedItem& item) { return item.cause == ItemCause::otherVolume && !isInAdded(item); });
  // Added after the filter above, so items on other volumes from the insights stay in.
  all.insert(all.end(), insights.skippedItems.begin(), insights.skippedItems.end());

  // Fields are initialized in their order, so `largestRecent` gets its copy before the list is
  // moved away.
  MacCheckLeftOut leftOut = {.recent = largestRecent(all),
                             .places = groupedByReason(missingPlaces(std::move(all), added))};
  Items heldBack = report.skippedItems;
  // What is already named among the large ones is not counted again.
  std::erase_if(heldBack, [&](const SkippedItem& item) {
    const bool isNamed =
        std::ranges::find(leftOut.recent, item.url, &SkippedItem::url) != leftOut.recent.end();
    return isNamed || !isHeldBack(item.cause) || !isInAdded(item);
  });
  leftOut.inAddedFolders = summarizeSkippedItems(heldBack);
  return leftOut;
}

std::vector<std::string> MacCheckLeftOut::lines(const TidewellCopy& copy) const {
  std::vector<std::string> lines;
  for (const SkippedItem& item : recent) lines.push_back(recentText(item, copy));
  for (const Items& group : places) lines.push_back(placesText(group, copy));
  if (inAddedFolders.totalCount > 0) lines.push_back(inAddedFoldersText(inAddedFolders, copy));
  return lines;
}
