#include "CleanerCore/Insights/DuplicateFileGroup.h"

#include <algorithm>
#include <ranges>
#include <set>

#include "CleanerCore/Insights/FileOrder.h"
#include "CleanerCore/Insights/LocationRanks.h"
#include "foundation/Numbers.h"
#include "text/Texts.h"

using enum DuplicateKeeperRecommendationReason;

namespace {

std::vector<int> ranksOf(const Path& file) {
  // The desktop gives its folders no other names while programs run.
  static const auto& ranks = *new LocationRanks{HostFolders()};
  return ranks.of(file);
}

/// What people and programs call folders of backups, in the languages of the interface. "/" begins a name.
constexpr std::string_view wordsForBackups[] = {"backup",     "백업",           "バックアップ", "备份",
                                                "備份",       "copia",          "respaldo",     "sauvegarde",
                                                "/sicherung", "datensicherung", " sicherung"};
bool isInBackup(const Path& file) {
  const std::string around = lowercased(composed(file.parent().bytes()));
  return std::ranges::any_of(wordsForBackups, [&](std::string_view word) { return around.contains(word); });
}

/// The first in this order is kept. To be made once for each file: telling the rank takes a while.
struct KeeperKey {
  double rank;
  Date changed;
  std::string_view path;

  explicit KeeperKey(const FileInsight& file)
      : rank(ranksOf(file.url).front()), changed(dateForOrder(file.lastModified)), path(file.url.bytes()) {
    // Backups of several days, of which the oldest goes by itself, give one file several names. People clear
    // only downloads sooner.
    if (file.mayVanish || !file.isSingleLinked() || isInBackup(file.url))
      rank = std::max(rank, LocationRanks::elsewhere + 0.5);
  }
  auto operator<=>(const KeeperKey&) const = default;
};

std::vector<FileInsight> inKeeperOrder(std::vector<FileInsight> files) {
  std::vector<std::pair<KeeperKey, FileInsight*>> order;
  order.reserve(files.size());
  for (FileInsight& file : files) order.emplace_back(file, &file);
  std::ranges::stable_sort(order, std::less(), &std::pair<KeeperKey, FileInsight*>::first);
  std::vector<FileInsight> ordered;
  ordered.reserve(files.size());
  for (const auto& [key, file] : order) ordered.push_back(std::move(*file));
  return ordered;
}

/// What was added to the original's path: " (copy)" in "Rome (copy).mov", "Documents/Old laptop/" in
/// "Documents/Old laptop/Pictures/Rome.raw". Nothing when the paths differ in more than this.
std::string_view addedTo(std::string_view original, std::string_view copy) {
  const auto [rest, added] = std::ranges::mismatch(original, copy);
  const std::string_view end(rest, original.end());
  if (copy.size() <= original.size() || !copy.ends_with(end)) return {};
  const std::string_view text(added, copy.end() - std::ssize(end));
  // A single file that lies in one more folder was sorted, not copied with the folder around it.
  return text.contains('/') && end.find('/', 1) == end.npos ? std::string_view() : text;
}

/// The place and the dates don't always tell the original, but the path of its copy does. People also copy
/// what a phone may clear: "Phone backup" beside "Phone".
void keepOriginal(std::vector<FileInsight>& files) {
  FileInsight& kept = files.front();
  for (FileInsight& file : files | std::views::drop(1)) {
    const auto added = addedTo(file.url.bytes(), kept.url.bytes());
    if (!added.empty() && (!file.mayVanish || added.contains('/'))) std::swap(kept, file);
  }
}

/// Whether it's a copy that somebody has made beside the other file, as file managers and browsers call it.
bool isCopyBeside(const Path& copy, const Path& kept) {
  const auto added = addedTo(kept.bytes(), copy.bytes());
  return copy.parent() == kept.parent() && (added.contains('(') || added.contains("（"));
}

/// Whether it was downloaded and then put away under the same name, alone or with its folder:
/// "Downloads/Trip/Rome.mov" and "Videos/Trip/Rome.mov". Among documents that folder may hold another version
/// of a program.
bool isDownloadOf(const Path& copy, const Path& kept) {
  static const auto& downloads = *new Path(HostFolders()[UserFolder::downloads]);
  const auto place = downloads.relativeName(copy);
  if (!place || isInBackup(kept) || !kept.bytes().ends_with('/' + std::string(*place))) return false;
  const auto ranks = ranksOf(kept);  // A copied home, which goes as a whole one day, has more of them.
  return ranks == std::vector{LocationRanks::inCollection}
         || (ranks == std::vector{LocationRanks::amongDocuments} && !place->contains('/'));
}

void removeSamePhysicalFiles(std::vector<FileInsight>& files) {
  std::set<std::pair<std::uint64_t, std::uint64_t>> seen;
  std::erase_if(files, [&](const FileInsight& file) {
    const auto& identity = file.resourceIdentity;
    if (!identity || !identity->systemNumber || identity->systemFileNumber.value_or(0) == 0) return false;
    return !seen.emplace(*identity->systemNumber, *identity->systemFileNumber).second;
  });
}

}  // namespace

DuplicateFileGroup DuplicateFileGroup::make(DuplicateFileGroup fields) {
  fields.sizeBytes = std::max<std::int64_t>(fields.sizeBytes, 0);
  fields.files = inKeeperOrder(std::move(fields.files));
  removeSamePhysicalFiles(fields.files);
  if (fields.hasDuplicates()) keepOriginal(fields.files);
  return fields;
}

void DuplicateFileGroup::countInDetails() {
  const std::string detail = "Duplicate set · " + std::to_string(files.size()) + " copies";
  for (FileInsight& file : files) file.detail = detail;
}

std::span<const FileInsight> DuplicateFileGroup::extraFiles() const {
  return std::span(files).subspan(std::min<size_t>(files.size(), 1));
}

std::int64_t DuplicateFileGroup::reclaimableExtraBytes() const {
  return saturatingTotal(extraFiles() | std::views::filter(&FileInsight::isSingleLinked),
                         &FileInsight::sizeBytes);
}

std::int64_t DuplicateFileGroup::hardLinkedExtraBytes() const {
  return saturatingTotal(extraFiles() | std::views::filter(std::not_fn(&FileInsight::isSingleLinked)),
                         &FileInsight::sizeBytes);
}

bool DuplicateFileGroup::hasHardLinkedExtras() const {
  return !std::ranges::all_of(extraFiles(), &FileInsight::isSingleLinked);
}

bool DuplicateFileGroup::hasClearOriginal() const {
  return hasDuplicates() && std::ranges::all_of(files, &FileInsight::isSingleLinked)
         && std::ranges::all_of(extraFiles(), [&](const FileInsight& extra) {
              return isCopyBeside(extra.url, keeper()->url) || isDownloadOf(extra.url, keeper()->url);
            });
}

std::optional<DuplicateKeeperRecommendation> DuplicateFileGroup::keeperRecommendation() const {
  if (!hasDuplicates()) return std::nullopt;
  const KeeperKey keeper(files.front());
  bool isBetterPlaced = false, isOlder = false, isFirstByPath = false, isOriginal = false;
  for (const FileInsight& file : extraFiles()) {
    if (file.id == files.front().id) continue;
    const KeeperKey other(file);
    isOriginal |= other < keeper;  // Nothing else changes the order.
    isBetterPlaced |= other.rank > keeper.rank;
    isOlder |= other.rank == keeper.rank && other.changed > keeper.changed;
    isFirstByPath |= other.rank == keeper.rank && other.changed == keeper.changed && other.path > keeper.path;
  }
  std::vector<DuplicateKeeperRecommendationReason> reasons;
  if (isBetterPlaced) reasons.push_back(preferredLocation);
  if (isOlder) reasons.push_back(olderModificationDate);
  if (isFirstByPath) reasons.push_back(deterministicPathTieBreak);
  if (isOriginal) reasons.push_back(originalName);
  return DuplicateKeeperRecommendation::make({.groupID = id,
                                              .keeperID = files.front().id,
                                              .keeperPath = files.front().url.bytes(),
                                              .duplicateCount = std::ssize(files),
                                              .reasons = std::move(reasons)});
}
