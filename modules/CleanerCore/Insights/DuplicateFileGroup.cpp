#include "CleanerCore/Insights/DuplicateFileGroup.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <set>

#include "CleanerCore/Insights/FileOrder.h"
#include "CleanerCore/Insights/LocationRanks.h"
#include "foundation/Numbers.h"

using enum DuplicateKeeperRecommendationReason;

namespace {

int rankOf(const Path& file) {
  // The desktop gives its folders no other names while programs run.
  static const auto& ranks = *new LocationRanks{HostFolders()};
  return ranks.of(file);
}

/// How well a copy lies; the least is the best. It lasts least where people clear up, as in Downloads, and
/// then where something else may delete it. Among places that are equal in this, people look for it in some
/// first.
struct Standing {
  bool isCleared;
  CopyThreat threat;
  int rank;
  Date beforeLatest = {};  ///< Of several backups the oldest go first.

  explicit Standing(const FileInsight& file) : threat(file.threat), rank(rankOf(file.url)) {
    isCleared = rank > LocationRanks::elsewhere;
    if (threat == CopyThreat::nextBackup && file.resourceIdentity)
      beforeLatest.seconds = -file.resourceIdentity->creationDate.value_or(Date()).seconds;
  }
  auto operator<=>(const Standing&) const = default;
};

/// How old a copy is. File managers keep the date of the last change when they copy a file, and memory sticks
/// and archives keep it to two seconds. Where it's equal, the original is the one that was created first.
using Age = std::pair<Date, Date>;
Age ageOf(const FileInsight& file) {
  const auto& identity = file.resourceIdentity;
  const Date changed = dateForOrder(file.lastModified);
  return {{std::floor(changed.seconds / 2) * 2},
          dateForOrder(identity ? identity->creationDate : std::nullopt)};
}

/// The first in this order is kept. To be made once for each file: telling the rank takes a while.
struct KeeperKey {
  bool isUnedited;
  Standing standing;
  Age age;
  std::string_view path;

  explicit KeeperKey(const FileInsight& file)
      : isUnedited(!file.isEdited), standing(file), age(ageOf(file)), path(file.url.bytes()) {}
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

/// Whether the name is the original one with something added: "Rome (copy).mov", "Kopie von Rome.mov".
bool isCalledAfter(std::string_view name, std::string_view original) {
  if (name.size() <= original.size()) return false;
  const auto differing = std::ranges::mismatch(original, name).in1;
  return name.ends_with(std::string_view(differing, original.end()));
}

/// Whether the paths differ in one such name, that of the file or of a folder around it.
bool isNamedAfter(const Path& copy, const Path& original) {
  const auto names = copy.components(), originalNames = original.components();
  const auto [name, originalName] = std::ranges::mismatch(names, originalNames);
  return name != names.end() && originalName != originalNames.end() && isCalledAfter(*name, *originalName)
         && std::ranges::equal(name + 1, names.end(), originalName + 1, originalNames.end());
}

/// Whether a folder around the original was copied as a whole to where the copy lies:
/// "Documents/Old laptop/Pictures/Rome.raw" and "Pictures/Rome.raw".
bool isInCopiedFolder(const Path& copy, const Path& original) {
  const auto names = copy.components(), originalNames = original.components();
  const auto own = std::ranges::mismatch(originalNames, names).in1;
  const auto count = originalNames.end() - own;
  return count > 1 && names.size() > originalNames.size()
         && std::equal(own, originalNames.end(), names.end() - count);
}

/// Whether the original lies among photos, films or songs and the copy among documents, as in a folder for a
/// project or, whatever people call it, in a backup.
bool isCopiedFromCollection(const FileInsight& copy, const FileInsight& original) {
  return copy.url.name() == original.url.name() && original.threat == CopyThreat::none
         && rankOf(copy.url) == LocationRanks::amongDocuments
         && rankOf(original.url) == LocationRanks::inCollection;
}

/// The place and the dates don't always tell the original. Once a home was moved to another disk, the dates
/// of creation only tell in which order that was done. And whoever keeps copies among the documents deletes
/// them one day, since all of it is there twice.
void keepOriginal(std::vector<FileInsight>& files) {
  FileInsight& copy = files.front();
  for (FileInsight& original : files | std::views::drop(1)) {
    const bool isInCopy = isInCopiedFolder(copy.url, original.url) || isCopiedFromCollection(copy, original);
    if (!isInCopy && !isNamedAfter(copy.url, original.url)) continue;
    const KeeperKey keeper(copy), other(original);
    Standing worst = keeper.standing;
    if (isInCopy) worst.rank = std::max(worst.rank, LocationRanks::elsewhere);
    if (other.isUnedited <= keeper.isUnedited && other.standing <= worst
        && other.age.first <= keeper.age.first)
      std::swap(copy, original);
  }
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

std::optional<DuplicateKeeperRecommendation> DuplicateFileGroup::keeperRecommendation() const {
  if (!hasDuplicates()) return std::nullopt;
  const KeeperKey keeper(files.front());
  bool isBetterPlaced = false, isOlder = false, isFirstByPath = false, isOriginal = false;
  for (const FileInsight& file : extraFiles()) {
    if (file.id == files.front().id) continue;
    const KeeperKey other(file);
    isOriginal |= other < keeper;  // Nothing else changes the order.
    isBetterPlaced |= other.isUnedited != keeper.isUnedited || other.standing > keeper.standing;
    isOlder |= other.standing == keeper.standing && other.age > keeper.age;
    isFirstByPath |= other.standing == keeper.standing && other.age == keeper.age && other.path > keeper.path;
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
