#include "CleanerCore/Trash/UnfinishedTrashWork.h"

#include <algorithm>
#include <set>
#include <unordered_map>

#include "CleanerCore/Trash/TrashPresence.h"
#include "foundation/FileStatus.h"
#include "foundation/FolderNames.h"
#include "foundation/RecordFile.h"
#include "foundation/Trash.h"

namespace {

using CandidatesByFileNumber = std::unordered_multimap<std::uint64_t, const CleanupCandidate*>;

/// The folders in which things that lay at these places are thrown away.
std::set<Path> trashFolders(const std::vector<CleanupCandidate>& candidates) {
  std::set<Path> places, folders;
  for (const CleanupCandidate& candidate : candidates) places.insert(candidate.url.parent());
  for (const Path& place : places)
    if (const auto trash = Trash::holding(place)) folders.insert(trash->folder());
  return folders;
}

/// Those of the candidates that lie in the folder of a Trash.
std::vector<CleanedItem> itemsIn(const Path& folder, const CandidatesByFileNumber& candidates) {
  const auto opened = Descriptor::openFolder(folder);
  const auto names = opened ? FolderNames::in(opened->get()) : std::unexpected(opened.error());
  std::vector<CleanedItem> items;
  if (!names) return items;
  for (const char* name : *names) {
    const auto status = FileStatus::ofEntry(name, opened->get());
    if (!status || !candidates.contains(status->inode)) continue;
    const auto identity = FileResourceIdentity::ofEntry(name, opened->get());
    const auto [first, last] = candidates.equal_range(status->inode);
    const auto candidate = std::find_if(
        first, last, [&](const auto& each) { return each.second->resourceIdentity == identity; });
    if (identity && candidate != last)
      items.push_back({.candidate = *candidate->second,
                       .destinationURL = folder / name,
                       .restoreSourceRootURL = folder,
                       .restoreSourceIdentity = identity});
  }
  return items;
}

}  // namespace

CleanResult UnfinishedTrashWork::moved() const {
  CandidatesByFileNumber candidates;
  for (const CleanupCandidate& candidate : moving)
    if (candidate.resourceIdentity && candidate.resourceIdentity->systemFileNumber)
      candidates.emplace(*candidate.resourceIdentity->systemFileNumber, &candidate);
  CleanResult result;
  for (const Path& folder : trashFolders(moving))
    std::ranges::move(itemsIn(folder, candidates), std::back_inserter(result.cleanedItems));
  result.wasCancelled = result.cleanedItems.size() < moving.size();
  return result;
}

RestoreResult UnfinishedTrashWork::restored() const {
  RestoreResult result;
  for (const CleanedItem& item : restoring)
    if (item.restoreSourceIdentity
        && FileResourceIdentity::of(item.candidate.url) == item.restoreSourceIdentity)
      result.restoredItems.push_back({item, item.candidate.url});
  result.wasCancelled = result.restoredItems.size() < restoring.size();
  return result;
}

TrashPurgeResult UnfinishedTrashWork::purged() const {
  TrashPresence presence;
  TrashPurgeResult result = {.requested = purging};
  for (const TrashItem& item : purging) {
    if (presence.of(item.url, item.identity) == TrashItemPresence::gone) {
      result.purged.push_back(item);
    } else if (const auto rest = FileResourceIdentity::of(item.url); rest && rest != item.identity) {
      result.failed.push_back({.item = item,
                               .reason = "stopped during removal",
                               .remainingIdentity = rest,
                               .interruption = TrashRemovalInterruption::stopped});
    }
  }
  result.wasStopped = result.purged.size() < purging.size();
  return result;
}

std::optional<TrashWorkNote> TrashWorkNote::lock(const Path& file) {
  auto lock = FileLock::take(Path(file.bytes() + ".lock"), 0);
  if (!lock) return std::nullopt;
  return TrashWorkNote(file, *std::move(lock));
}

std::optional<TrashWorkNote> TrashWorkNote::write(const UnfinishedTrashWork& work, const Path& file) {
  const auto text = toJson(work).write();
  if (!text || !files::makeFolders(file.parent())) return std::nullopt;
  auto note = lock(file);
  if (!note || !files::writeUnsynced(file, *text)) return std::nullopt;
  return note;
}

std::optional<TrashWorkNote> TrashWorkNote::leftover(const Path& file) {
  if (!FileStatus::of(file)) return std::nullopt;
  auto note = lock(file);
  // Whoever had the lock has ended its work, and has removed the note.
  if (!note || !FileStatus::of(file)) return std::nullopt;
  return note;
}

TrashWorkNote::TrashWorkNote(TrashWorkNote&& other) noexcept
    : file_(std::exchange(other.file_, Path())), lock_(std::move(other.lock_)) {}

TrashWorkNote::~TrashWorkNote() {
  if (file_.isEmpty()) return;
  if (const auto note = HeldItem::at(file_)) static_cast<void>(files::remove(*note));
}

std::optional<UnfinishedTrashWork> TrashWorkNote::work() const {
  return loadRecord<UnfinishedTrashWork>(file_, files::anySize);
}
