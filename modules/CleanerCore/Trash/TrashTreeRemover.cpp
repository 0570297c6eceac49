#include "CleanerCore/Trash/TrashTreeRemover.h"

#include <atomic>
#include <limits>
#include <span>
#include <vector>

#include "foundation/FileAttributes.h"
#include "foundation/Files.h"
#include "foundation/FolderNames.h"
#include "foundation/FolderWalk.h"
#include "foundation/HeldItem.h"
#include "foundation/Parallel.h"

namespace {

constexpr int entriesBetweenCheckpoints = 64;
/// Each level keeps a folder open, and a program may open a thousand.
constexpr size_t mostOpenFolders = 500;
/// What is smaller is gone before other threads have even started.
constexpr int entriesWorthThreads = 1000;
constexpr int never = std::numeric_limits<int>::max();

/// One folder on the way from the item down to the folder that is being emptied.
struct ChainLink {
  int parent;
  const char* name;
  int folder;  ///< The same one, open.

  /// Asks of both: cloud drives give a folder other numbers while it's open.
  bool isInPlace() const {
    const auto found = FileStatus::ofEntry(name, parent), held = FileStatus::ofDescriptor(folder);
    return found && held && found->isSameItemAs(*held);
  }
};

/// What the threads have in common that remove what one item holds.
struct Shared {
  const FileStatus around;
  const std::function<bool()>& shouldStop;
  const std::function<void(std::int64_t)>& noteRemoved;
  std::atomic<bool> removedAnyEntry = false;
  std::atomic<std::optional<TrashRemovalInterruption>> interruption = {};
};

/// The removal on one thread. Each step says whether nothing is left of what it was to remove.
class Removal {
 public:
  explicit Removal(Shared& shared) : shared_(shared) {}

  TrashRemovalTally run(const HeldItem& item, const FileStatus& seen) {
    emptyItem(item, seen);
    tellRemoved();
    const auto interruption = shared_.interruption.load();
    if (interruption)
      fail(interruption == TrashRemovalInterruption::stopped ? TrashRemovalProblem::stopped
                                                             : TrashRemovalProblem::moved);
    return {firstFailure_, shared_.removedAnyEntry, interruption};
  }

 private:
  bool emptyItem(const HeldItem& item, const FileStatus& seen) {
    if (!seen.isOnVolumeOf(shared_.around)) return fail(TrashRemovalProblem::entryOnOtherVolume);
    const auto folder = Descriptor::openFolder(".", item.descriptor().get());
    if (!folder) return fail(TrashRemovalProblem::folderNotOpened, folder.error().code);
    return empty(*folder, seen, {item.place().folder(), item.place().name(), folder->get()});
  }

  bool empty(const Descriptor& folder, const FileStatus& seen, const ChainLink& link) {
    const auto names = FolderNames::in(folder.get());
    if (!names) return fail(TrashRemovalProblem::folderNotListed, names.error().code);
    chain_.push_back(link);
    const bool isEmpty = names->size() == 0 || (checkpoint() && removeAll(*names, folder, seen));
    chain_.pop_back();
    return isEmpty;
  }

  bool removeAll(const FolderNames& names, const Descriptor& folder, const FileStatus& seen) {
    // Some programs keep their caches read-only, so that nobody writes to them by mistake.
    if (seen.isOwn() && (seen.permissions & 0300) != 0300) static_cast<void>(files::makeWritable(folder));

    std::vector<const char*> others;
    for (const char* name : names) {
      if (!mayGoOn()) return false;
      // Most are files, and this is all that they take. It never removes a folder or anything mounted.
      const auto removed = files::removeFile(name, folder.get());
      if (removed) ++removedCount_;
      if (!removed && removed.error().code != ENOENT) others.push_back(name);
    }
    bool isEmpty = true;
    for (size_t index = 0; index < others.size(); ++index) {
      if (entriesUntilThreads_ == 0 && index + 1 < others.size())
        return removeSideBySide(std::span(others).subspan(index), folder) && isEmpty;
      isEmpty &= mayGoOn() && removeOther(others[index], folder);
    }
    return isEmpty;
  }

  /// Several threads are faster than one. What they leave is done again on this one: it may have been too
  /// deep for them, and else that finds out why it stays.
  bool removeSideBySide(std::span<const char* const> names, const Descriptor& parent) {
    entriesUntilThreads_ = never;
    tellRemoved();  // The others begin with a copy of this one's count.
    std::vector<char> areGone(names.size());
    inParallel(names.size(), [&](size_t index) {
      Removal part = *this;
      part.deepestLevel_ = chain_.size() + (mostOpenFolders - chain_.size()) / FolderWalk::mostThreads;
      part.entriesSinceCheckpoint_ = entriesBetweenCheckpoints;  // Others were at work since then.
      areGone[index] = part.mayGoOn() && part.removeOther(names[index], parent);
      part.tellRemoved();
    });
    bool isEmpty = true;
    for (size_t index = 0; index < names.size(); ++index)
      if (!areGone[index]) isEmpty &= mayGoOn() && removeOther(names[index], parent);
    entriesUntilThreads_ = entriesWorthThreads;
    return isEmpty;
  }

  /// Removes a folder, or says why anything else can't be removed.
  bool removeOther(const char* name, const Descriptor& parent) {
    const auto status = FileStatus::ofEntry(name, parent.get());
    if (!status) return failUnlessGone(TrashRemovalProblem::entryUnreadable, status.error());
    if (!status->isOnVolumeOf(shared_.around)) return fail(TrashRemovalProblem::entryOnOtherVolume);
    if (status->isFolder()) return removeFolder(name, parent, *status);
    return noteRemoval(files::removeFile(name, parent.get()));
  }

  /// Somebody may move a folder out of the item while it's being emptied, and then what is removed from it
  /// would lie outside. So nobody gets to know the name that it has by then.
  bool removeFolder(const char* name, const Descriptor& parent, const FileStatus& status) {
    if (chain_.size() >= deepestLevel_) return fail(TrashRemovalProblem::nestedTooDeeply);
    const Path hidden = files::temporaryBeside(Path(name));
    const auto renamed = files::renameEntry(name, parent.get(), hidden.c_str());
    // Some folders of layered volumes keep their names. Nobody else can move them, either. And a disk may be
    // too full for another name, but not for one less.
    if (!renamed && renamed.error().code != EXDEV && !renamed.error().isOfFullDisk())
      return failUnlessGone(TrashRemovalProblem::entryNotRemoved, renamed.error());
    const char* const current = renamed ? hidden.c_str() : name;

    const bool isGone = emptyFolder(current, parent, status, renamed.has_value())
                        && noteRemoval(files::removeEmptyFolder(current, parent.get()));
    if (renamed && !isGone) static_cast<void>(files::renameEntry(current, parent.get(), name));
    return isGone;
  }

  bool emptyFolder(const char* name, const Descriptor& parent, const FileStatus& seen, bool hasNewName) {
    const auto folder = Descriptor::openFolder(name, parent.get());
    if (!folder) return fail(TrashRemovalProblem::folderNotOpened, folder.error().code);
    // With a new name, some disks give it a new number.
    const auto opened = FileStatus::ofDescriptor(folder->get());
    if (!opened || !opened->isOnSameVolumeAs(seen) || !(hasNewName || opened->isSameItemAs(seen)))
      return fail(TrashRemovalProblem::folderChanged);
    return empty(*folder, *opened, {parent.get(), name, folder->get()});
  }

  /// Whether the removal may go on to the next entry. What ends it on one thread ends it on all.
  bool mayGoOn() {
    if (shared_.interruption.load()) return false;
    if (entriesSinceCheckpoint_ == entriesBetweenCheckpoints && !checkpoint()) return false;
    ++entriesSinceCheckpoint_;
    if (entriesUntilThreads_ != 0 && entriesUntilThreads_ != never) --entriesUntilThreads_;
    return true;
  }

  bool checkpoint() {
    entriesSinceCheckpoint_ = 0;
    tellRemoved();
    if (shared_.shouldStop()) return interrupt(TrashRemovalInterruption::stopped);
    for (const ChainLink& link : chain_)
      if (!link.isInPlace()) return interrupt(TrashRemovalInterruption::movedDuringRemoval);
    return true;
  }

  bool interrupt(TrashRemovalInterruption interruption) {
    shared_.interruption = interruption;
    return false;
  }

  void tellRemoved() {
    if (removedCount_ == 0) return;
    shared_.removedAnyEntry = true;
    shared_.noteRemoved(std::exchange(removedCount_, 0));
  }

  bool noteRemoval(const std::expected<void, FileError>& removed) {
    if (!removed) return failUnlessGone(TrashRemovalProblem::entryNotRemoved, removed.error());
    ++removedCount_;
    return true;
  }

  bool failUnlessGone(TrashRemovalProblem problem, const FileError& error) {
    return error.code == ENOENT || fail(problem, error.code);
  }

  bool fail(TrashRemovalProblem problem, int errorCode = 0) {
    if (!firstFailure_) firstFailure_ = {problem, errorCode};
    return false;
  }

  Shared& shared_;
  std::optional<TrashRemovalFailure> firstFailure_;
  std::vector<ChainLink> chain_;  ///< The item first.
  int entriesSinceCheckpoint_ = 0;
  std::int64_t removedCount_ = 0;                  ///< That nobody has been told of yet.
  int entriesUntilThreads_ = entriesWorthThreads;  ///< After so many more, several threads go on.
  size_t deepestLevel_ = mostOpenFolders;
};

}  // namespace

std::string TrashRemovalFailure::text() const {
  const std::string text(rawValue(problem));
  return errorCode ? text + " (NSPOSIXErrorDomain " + std::to_string(errorCode) + ")" : text;
}

TrashRemovalTally TrashTreeRemover::removeContents(const HeldItem& folder) const {
  const auto around = FileStatus::ofDescriptor(folder.place().folder()), seen = folder.status();
  if (!around || !seen)
    return {.firstFailure = TrashRemovalFailure{TrashRemovalProblem::folderNotOpened,
                                                (around ? seen : around).error().code}};
  Shared shared = {*around, shouldStop_, noteRemoved_};
  return Removal(shared).run(folder, *seen);
}
