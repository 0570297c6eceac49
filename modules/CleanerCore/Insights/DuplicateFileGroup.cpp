#include "CleanerCore/Insights/DuplicateFileGroup.h"

#include <algorithm>
#include <ranges>
#include <set>

#include "CleanerCore/Insights/CopyNames.h"
#include "CleanerCore/Insights/FileOrder.h"
#include "CleanerCore/Insights/LocationRanks.h"
#include "foundation/Numbers.h"
#include "text/Texts.h"

using enum DuplicateKeeperRecommendationReason;

namespace {

const LocationRanks& ranks() {
  // The desktop gives its folders no other names while programs run.
  static const auto& ranks = *new LocationRanks{HostFolders()};
  return ranks;
}

bool isInBackup(const Path& file) {
  // What people and programs call such folders, in the languages of the interface. "/" begins a word, also in
  // "Handy-Sicherung".
  constexpr std::string_view words[] = {"backup", "백업",     "バックアップ", "备份",       "備份",
                                        "copia",  "respaldo", "sauvegarde",   "/sicherung", "datensicherung"};
  std::string around = lowercased(composed(file.parent().bytes()));
  std::ranges::replace_if(around, [](char letter) { return std::string_view(" -_").contains(letter); }, '/');
  return std::ranges::any_of(words, [&](std::string_view word) { return around.contains(word); });
}

/// What was added to the original's path: " (copy)" in "Rome (copy).mov", "/Documents/Old laptop" in
/// "/Documents/Old laptop/Pictures/Rome.raw". Nothing when the paths differ in more than this.
std::string_view addedTo(std::string_view original, std::string_view copy) {
  const auto end = std::ranges::mismatch(original | std::views::reverse, copy | std::views::reverse).in1;
  const std::string_view start(original.begin(), end.base()), rest(end.base(), original.end());
  if (copy.size() <= original.size() || !copy.starts_with(start)) return {};
  const std::string_view text = copy.substr(start.size(), copy.size() - original.size());
  // A single file that lies in one more folder was sorted, not copied with the folder around it.
  return text.contains('/') && rest.find('/', 1) == rest.npos ? std::string_view() : text;
}

/// The first in this order is kept. To be made once for each file: telling the rank takes a while.
struct KeeperKey {
  int rank;
  Date changed;
  std::string_view path;

  explicit KeeperKey(const FileInsight& file)
      : rank(ranks().of(file.url)), changed(dateForOrder(file.lastModified)), path(file.url.bytes()) {
    if (DuplicateFileGroup::mayGoByItself(file)) rank = std::max(rank, LocationRanks::passing);
  }
  auto operator<=>(const KeeperKey&) const = default;

  /// The place and the dates don't always tell the original, but the path of its copy does. An original that
  /// may go sooner is worth less all the same.
  bool isCopyOf(const KeeperKey& other) const {
    return other.rank <= std::max(rank, LocationRanks::elsewhere) && !addedTo(other.path, path).empty();
  }
};

std::vector<FileInsight> inKeeperOrder(std::vector<FileInsight> files) {
  std::vector<std::pair<KeeperKey, FileInsight*>> order;
  order.reserve(files.size());
  for (FileInsight& file : files) order.emplace_back(file, &file);
  std::ranges::sort(order);
  for (auto& other : order)
    if (order.front().first.isCopyOf(other.first)) std::swap(order.front(), other);
  std::vector<FileInsight> ordered;
  ordered.reserve(files.size());
  for (const auto& [key, file] : order) ordered.push_back(std::move(*file));
  return ordered;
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
  const auto isClearCopy = [&](const FileInsight& extra) {
    return std::ranges::any_of(files, [&](const FileInsight& original) {
      const bool isBeside = extra.url.parent() == original.url.parent();
      return (isBeside && isNameOfCopy(extra.url.name(), original.url.name()))
             || ranks().isPutAway(extra.url, original.url);
    });
  };
  return hasDuplicates() && std::ranges::all_of(extraFiles(), isClearCopy)
         && std::ranges::none_of(files, mayGoByItself);
}

// Backups of several days, of which the oldest goes by itself, give one file several names.
bool DuplicateFileGroup::mayGoByItself(const FileInsight& file) {
  return file.mayVanish || !file.isSingleLinked() || isInBackup(file.url);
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
