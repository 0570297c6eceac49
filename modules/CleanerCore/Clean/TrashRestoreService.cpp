#include "CleanerCore/Clean/TrashRestoreService.h"

#include <algorithm>
#include <future>
#include <map>
#include <mutex>
#include <set>

#include "CleanerCore/Safety/SafePathPolicy.h"
#include "CleanerCore/Trash/TrashLook.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/Parallel.h"
#include "foundation/Task.h"
#include "foundation/Trash.h"
#include "foundation/UserEntry.h"
#include "foundation/Uuid.h"
#include "foundation/Volume.h"

namespace {

std::unexpected<CleaningError> refusal(CleaningError::Kind kind, const Path& path) {
  return std::unexpected(CleaningError{kind, path});
}

/// Why a thing can't go back that is so in the Trash.
std::optional<CleaningError> objection(TrashedState state, const TrashItem& item) {
  switch (state) {
    case TrashedState::whole:
    case TrashedState::back:
      return std::nullopt;
    case TrashedState::changed:
      return CleaningError{CleaningError::restoreSourceChanged, item.url};
    case TrashedState::partlyDeleted:
      return CleaningError{CleaningError::restoreSourcePartlyDeleted, item.url};
    case TrashedState::blocked:
      return CleaningError{CleaningError::restoreDestinationExists, *item.originalURL};
    case TrashedState::folderMissing:
      return CleaningError{CleaningError::folderMissing, item.originalURL->parent()};
    case TrashedState::outOfReach:
      return CleaningError{CleaningError::diskMissing, item.url};
    case TrashedState::unidentified:
      return CleaningError{CleaningError::missingRestoreSourceIdentity, item.url};
    case TrashedState::gone:
      break;
  }
  return CleaningError{CleaningError::restoreDestinationMissing, item.url};
}

/// Takes hold of what was just seen in the Trash; fails unless it's still the item that was moved there.
std::expected<HeldItem, CleaningError> takeHoldOf(const TrashItem& item, const TrashLook& look) {
  auto held = HeldItem::at(look.placeOf(item));
  if (!held) return std::unexpected(CleaningError::ofStep(held.error()));
  const auto found = FileResourceIdentity::ofDescriptor(held->descriptor().get());
  if (found != item.identity || !TrashLook::isItself(item, *found))
    return refusal(CleaningError::restoreSourceChanged, item.url);
  return *std::move(held);
}

/// What couldn't be put back since the program started, by `TrashItem::key()`.
class FailedReturns {
 public:
  bool contain(const std::string& key) {
    const std::lock_guard lock(mutex_);
    return keys_.contains(key);
  }
  void add(const std::string& key) {
    const std::lock_guard lock(mutex_);
    keys_.insert(key);
  }

 private:
  std::mutex mutex_;
  std::set<std::string> keys_;
};

bool isOnOwnDisk(const HeldPlace& place) {
  const auto volume = Volume::holdingDescriptor(place.folder());
  return volume && volume->isDisk;
}

/// A drive that failed to put something back may have done so all the same, and show it in the Trash for
/// minutes. Asked for the same once more, some first delete what lies in the new place, which is the thing
/// itself. So the next time it goes under a name that nothing has, and gets its own once it's there.
std::expected<void, FileError> moveBack(const HeldItem& item, const HeldPlace& place,
                                        const std::string& key) {
  static FailedReturns& failed = *new FailedReturns;
  if (!failed.contain(key)) {
    auto moved = files::move(item, place);
    if (!moved && !isOnOwnDisk(place)) failed.add(key);
    return moved;
  }
  // In the Trash it was cut for a longer name than this.
  const std::string_view name = item.path().name();
  const HeldPlace aside = place.beside(Uuid::random().text().substr(0, 8) + " " + std::string(name));
  if (auto moved = files::move(item, aside); !moved) return moved;
  const auto back = HeldItem::at(aside);
  if (!back) return std::unexpected(back.error());
  auto named = files::move(*back, place);
  // Something newer may have the name by now. People look for the item in the Trash then.
  if (!named) static_cast<void>(files::move(*back, item.place()));
  return named;
}

/// Why it couldn't go back. Others may have deleted it, changed it or put it back since it was looked at, or
/// taken its disk away: whoever looked before holds the Trash that has gone with it.
std::expected<void, ItemReason> afterFailure(const TrashItem& item, ItemReason reason) {
  const TrashedState state = TrashLook().at(item);
  if (state == TrashedState::back) return {};
  // A drive that only says that it failed may have put it back, and not show it there yet.
  const bool mayBeBack = state == TrashedState::gone && reason.cause == ItemCause::unreadable;
  const auto error = mayBeBack ? std::nullopt : objection(state, item);
  return std::unexpected(error ? error->reason() : std::move(reason));
}

/// Removes the notes of what has left the Trash while others are still on their way, and has done so when it
/// goes. Some disks make every removal wait, so that this can take longer than all the rest.
class NoteRemoval {
 public:
  ~NoteRemoval() {
    removeAdded();
    removing_.wait();
  }
  void add(const HeldPlace& trashed) {
    added_.push_back(trashed);
    if (added_.size() == 256) removeAdded();
  }

 private:
  void removeAdded() {
    if (removing_.valid()) removing_.wait();
    removing_ = std::async([items = std::exchange(added_, {})] {
      inParallel(items.size(), [&](size_t index) { Trash::forget(items[index]); });
    });
  }

  std::vector<HeldPlace> added_;
  std::future<void> removing_;
};

/// Fails when the folder belongs to somebody else than the one from which the item was moved: there others
/// could read or change the item.
std::expected<void, ItemReason> verifyOwner(const std::expected<FileStatus, FileError>& folder,
                                            const CleanedItem& item) {
  if (!folder) return std::unexpected(ItemReason::of(folder.error()));
  const bool isSame =
      item.ownerOfOriginalFolder ? folder->owner == item.ownerOfOriginalFolder : folder->isOwn();
  if (isSame) return {};
  ItemReason reason = folderOfAnotherUser;
  reason.text += userName(folder->owner);
  return std::unexpected(std::move(reason));
}

/// Takes hold of the place that something came from, if it may go back there.
std::expected<HeldPlace, ItemReason> findPlace(const CleanedItem& item, const SafePathPolicy& safePaths,
                                               const CleanupEligibilityPolicy& eligibilityPolicy) {
  const Path original = item.candidate.url.standardized();
  const auto refused = [](CleaningError::Kind kind, const Path& path) {
    return std::unexpected(CleaningError{kind, path}.reason());
  };
  auto place = safePaths.validateRestoreDestination(original);
  if (place)
    if (auto same = verifyOwner(FileStatus::ofDescriptor(place->folder()), item); !same)
      return std::unexpected(std::move(same.error()));
  if (!eligibilityPolicy.allowsRestore(original)) {
    const auto folder = FileStatus::of(original.parent());
    const bool isReplaced = !folder || !folder->isFolder();  // By a link, for one.
    return refused(isReplaced ? CleaningError::folderMissing : CleaningError::pathNotAllowed, original);
  }
  if (!place) return std::unexpected(place.error().reason());
  return *std::move(place);
}

std::expected<void, ItemReason> restoreItem(const CleanedItem& item, TrashLook& look, NoteRemoval& notes,
                                            const SafePathPolicy& safePaths,
                                            const CleanupEligibilityPolicy& eligibilityPolicy) {
  const auto refused = [](const CleaningError& error) { return std::unexpected(error.reason()); };
  if (!item.destinationURL)
    return refused({CleaningError::restoreDestinationMissing, item.candidate.url.standardized()});
  const TrashItem inTrash = item.trashItem();
  const TrashedState state = look.at(inTrash);
  if (state == TrashedState::back) return {};
  if (const auto error = objection(state, inTrash)) {
    // So it looks, too, while its disk is being taken away.
    const bool isSure = state != TrashedState::folderMissing && state != TrashedState::changed;
    return isSure ? refused(*error) : afterFailure(inTrash, error->reason());
  }

  const auto place = findPlace(item, safePaths, eligibilityPolicy);
  if (!place) return afterFailure(inTrash, place.error());
  const auto held = takeHoldOf(inTrash, look);
  if (!held) return afterFailure(inTrash, held.error().reason());
  if (const auto moved = moveBack(*held, *place, inTrash.key()); !moved)
    return afterFailure(inTrash, ItemReason::of(moved.error()));
  notes.add(held->place());
  return {};
}

/// What a disk can't be made to keep wasn't put back: one that is taken away forgets what it hadn't stored
/// yet, and has it in the Trash again.
void takeBackUnsettled(RestoreResult& result, const TrashLook& look) {
  std::set<Path> places;
  for (const RestoredCleanedItem& restored : result.restoredItems)
    places.insert(restored.restoredURL.parent());
  settleNames(places);
  std::map<Path, bool> areSettled;
  const auto isSettled = [&](const RestoredCleanedItem& restored) {
    const auto [trash, isNew] = areSettled.try_emplace(restored.cleanedItem.lastPlace().parent());
    if (isNew) trash->second = look.settle(restored.cleanedItem.trashItem());
    return trash->second;
  };
  const auto unsettled = std::ranges::stable_partition(result.restoredItems, isSettled);
  for (RestoredCleanedItem& restored : unsettled) {
    ItemReason reason =
        CleaningError{CleaningError::diskMissing, *restored.cleanedItem.destinationURL}.reason();
    result.failedItems.push_back({std::move(restored.cleanedItem), std::move(reason.text), reason.cause});
  }
  result.restoredItems.erase(unsettled.begin(), unsettled.end());
}

}  // namespace

RestoreResult TrashRestoreService::restore(const std::vector<CleanedItem>& items, const CleanupScope& scope) {
  const SafePathPolicy safePaths(scope.locations());
  TrashLook look;
  NoteRemoval notes;
  RestoreResult result;
  result.restoredItems.reserve(items.size());
  for (const CleanedItem& item : items) {
    if (Task::isCancelled()) break;
    if (auto restored = restoreItem(item, look, notes, safePaths, scope.policy())) {
      result.restoredItems.push_back({item, item.candidate.url});
    } else {
      result.failedItems.push_back({item, std::move(restored.error().text), restored.error().cause});
    }
  }
  result.wasCancelled = Task::isCancelled();
  takeBackUnsettled(result, look);
  return result;
}
