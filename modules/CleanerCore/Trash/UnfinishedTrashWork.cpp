#include "CleanerCore/Trash/UnfinishedTrashWork.h"

#include <algorithm>
#include <functional>
#include <map>
#include <ranges>
#include <set>

#include "CleanerCore/Trash/TrashLook.h"
#include "CleanerCore/Trash/TrashTreeRemover.h"
#include "foundation/FolderNames.h"
#include "foundation/HomeMoves.h"
#include "foundation/RecordFile.h"
#include "foundation/Trash.h"

namespace {

/// What was to be moved, to be recognised in a Trash.
class KnownCandidates {
 public:
  explicit KnownCandidates(const std::vector<CleanupCandidate>& candidates) {
    for (const CleanupCandidate& each : candidates) {
      if (!each.resourceIdentity) continue;
      byPlace_.emplace(each.url.standardized(), &each);
      byNumber_.emplace(each.resourceIdentity->systemFileNumber, &each);
    }
  }

  /// The one that lay at `place`, if that is what was `found` in the Trash; null if not.
  const CleanupCandidate* findByPlace(const Path& place, const FileResourceIdentity& found) const {
    const auto candidate = byPlace_.find(place);
    return candidate != byPlace_.end() && isAlike(*candidate, found) ? candidate->second : nullptr;
  }

  /// The same for a thing whose note tells nothing, as after a power cut. Programs make many things in one
  /// moment, which are alike in all but their numbers. Where a disk has given it another one since, it's
  /// known only if no second one is like it.
  const CleanupCandidate* findWithoutNote(const FileResourceIdentity& found) const {
    const auto numbered = byNumber_.find(found.systemFileNumber);
    if (numbered != byNumber_.end() && isAlike(*numbered, found)) return numbered->second;
    const auto isFound = [&](const auto& candidate) { return isAlike(candidate, found); };
    const auto first = std::ranges::find_if(byPlace_, isFound);
    const bool isOnly = first != byPlace_.end() && std::none_of(std::next(first), byPlace_.end(), isFound);
    return isOnly ? first->second : nullptr;
  }

 private:
  static bool isAlike(const auto& candidate, const FileResourceIdentity& found) {
    return found.isOfSameItemAs(*candidate.second->resourceIdentity);
  }

  std::map<Path, const CleanupCandidate*> byPlace_;
  std::map<std::optional<std::uint64_t>, const CleanupCandidate*> byNumber_;
};

/// The folders in which things that lay at these places are thrown away.
std::set<Path> trashFolders(const std::vector<CleanupCandidate>& candidates) {
  std::set<Path> places, folders;
  for (const CleanupCandidate& candidate : candidates) places.insert(candidate.url.parent());
  for (const Path& place : places)
    if (const auto trash = Trash::holding(place)) folders.insert(trash->folder());
  return folders;
}

/// Those of the candidates that lie in the folder of a Trash.
std::vector<CleanedItem> itemsIn(const Path& folder, const KnownCandidates& candidates) {
  const Trash trash(folder);
  const auto place = trash.hold();
  const auto opened = place ? Descriptor::openFolder(".", place->folder()) : std::unexpected(place.error());
  const auto names = opened ? FolderNames::in(opened->get()) : std::unexpected(opened.error());
  std::vector<CleanedItem> items;
  if (!names) return items;
  for (const char* name : *names) {
    const auto found = FileResourceIdentity::ofEntry(name, opened->get());
    if (!found) continue;
    const auto origin = trash.originalPath(folder / name);
    const CleanupCandidate* const candidate =
        origin ? candidates.findByPlace(placeNow(*origin), *found) : candidates.findWithoutNote(*found);
    // Whoever has written to it since shall find it changed.
    if (candidate)
      items.push_back({.candidate = *candidate,
                       .destinationURL = folder / name,
                       .restoreSourceRootURL = folder,
                       .restoreSourceIdentity = candidate->resourceIdentity});
  }
  return items;
}

/// Moves those that are so from one list to another.
template <class Item>
void takeOut(std::vector<Item>& from, std::vector<Item>& to, auto isSo) {
  const auto taken = std::ranges::stable_partition(from, std::not_fn(isSo));
  std::ranges::move(taken, std::back_inserter(to));
  from.erase(taken.begin(), taken.end());
}

/// Earlier versions had only one note, of that name.
constexpr std::string_view noteBeginning = "unfinished-work";

/// Between being written and being locked, a note looks like one that somebody has left.
std::expected<FileLock, FileError> lockNotes(const Path& folder) {
  constexpr double seconds = 5;
  return FileLock::take(folder / "unfinished-work.lock", seconds);
}

}  // namespace

std::optional<UnfinishedTrashWork> UnfinishedTrashWork::takeOutOfReach() {
  std::map<std::uint64_t, bool> disks;  // Whether each is away.
  const auto isAway = [&](const TrashItem& item) {
    if (!item.identity.systemNumber) return false;
    const auto [disk, isNew] = disks.try_emplace(*item.identity.systemNumber);
    if (isNew) disk->second = !TrashLook::isDiskThere(item);
    return disk->second;
  };
  UnfinishedTrashWork away = {.startedAt = startedAt, .source = source, .purgeScope = purgeScope};
  takeOut(moving, away.moving, [&](const CleanupCandidate& candidate) {
    return isAway(
        {.url = candidate.url, .identity = candidate.resourceIdentity.value_or(FileResourceIdentity())});
  });
  takeOut(restoring, away.restoring, [&](const CleanedItem& item) { return isAway(item.trashItem()); });
  takeOut(purging, away.purging, isAway);
  return away.isEmpty() ? std::nullopt : std::optional(std::move(away));
}

CleanResult UnfinishedTrashWork::moved() const {
  const KnownCandidates candidates(moving);
  CleanResult result;
  for (const Path& folder : trashFolders(moving))
    std::ranges::move(itemsIn(folder, candidates), std::back_inserter(result.cleanedItems));
  result.wasCancelled = result.cleanedItems.size() < moving.size();
  return result;
}

RestoreResult UnfinishedTrashWork::restored() const {
  TrashLook look;
  RestoreResult result;
  for (const CleanedItem& item : restoring)
    if (look.at(item.trashItem()) == TrashedState::back)
      result.restoredItems.push_back({item, item.candidate.url});
  result.wasCancelled = result.restoredItems.size() < restoring.size();
  return result;
}

TrashPurgeResult UnfinishedTrashWork::purged() const {
  TrashLook look;
  TrashPurgeResult result = {.requested = purging};
  std::vector<TrashedState> states;
  for (const TrashItem& item : purging) states.push_back(look.at(item));
  // They go one after the other, so the deletion had one in hand. The others were changed by somebody else,
  // who may still want them, or came there since under the same name.
  const auto lastGone = std::ranges::find(states | std::views::reverse, TrashedState::gone);
  const auto inHand = static_cast<size_t>(states.rend() - lastGone);
  for (size_t index = 0; index < purging.size(); ++index) {
    const TrashItem& item = purging[index];
    if (states[index] == TrashedState::gone) {
      result.purged.push_back(item);
    } else if (states[index] == TrashedState::changed && index == inHand
               && !Trash(item.url.parent()).wasMovedInAfter(startedAt, item.url)) {
      result.failed.push_back({.item = item,
                               .reason = std::string(rawValue(TrashRemovalProblem::stopped)),
                               .remainingIdentity = FileResourceIdentity::of(item.url),
                               .isPartlyDeleted = true,
                               .interruption = TrashRemovalInterruption::stopped});
    }
  }
  result.wasStopped = result.purged.size() < purging.size();
  return result;
}

std::optional<TrashWorkNote> TrashWorkNote::write(const UnfinishedTrashWork& work, const Path& folder) {
  const auto text = toJson(work).write();
  if (!text || !files::makeFolders(folder)) return std::nullopt;
  const auto others = lockNotes(folder);
  const Path file = folder / (std::string(noteBeginning) + "-" + work.id.text() + ".json");
  if (!others || !files::write(file, *text)) return std::nullopt;
  auto lock = FileLock::take(file, 0);
  return lock ? std::optional(TrashWorkNote(file, *std::move(lock))) : std::nullopt;
}

std::vector<TrashWorkNote> TrashWorkNote::leftovers(const Path& folder) {
  std::vector<TrashWorkNote> notes;
  const auto opened = Descriptor::openFolder(folder);
  if (!opened) return notes;
  const auto others = lockNotes(folder);
  const auto names = FolderNames::in(opened->get());
  if (!others || !names) return notes;
  for (const std::string_view name : *names) {
    if (!name.starts_with(noteBeginning) || !name.ends_with(".json")) continue;
    const Path file = folder / name;
    if (auto lock = FileLock::take(file, 0)) notes.push_back(TrashWorkNote(file, *std::move(lock)));
  }
  return notes;
}

std::optional<UnfinishedTrashWork> TrashWorkNote::work() const {
  const auto found = FileStatus::of(file_);
  if (!found || found->size == 0) return std::nullopt;
  return loadRecord<UnfinishedTrashWork>(file_, files::anySize);
}

void TrashWorkNote::remove() const {
  if (const auto note = HeldItem::at(file_)) static_cast<void>(files::remove(*note));
}

void TrashWorkNote::replace(const UnfinishedTrashWork& work) const {
  if (const auto text = toJson(work).write()) static_cast<void>(files::write(file_, *text));
}
