#include "CleanerCore/Trash/TrashTreeRemover.h"

#include <vector>

#include "foundation/FileAttributes.h"
#include "foundation/Files.h"
#include "foundation/FolderNames.h"
#include "foundation/HeldItem.h"

namespace {

constexpr int entriesBetweenCheckpoints = 64;
/// Each level keeps a folder open, and a program may open a thousand.
constexpr size_t deepestLevel = 500;

/// One folder on the way from the item down to the folder that is being emptied.
struct ChainLink {
  int parent;
  const char* name;
  FileStatus seen;

  bool isInPlace() const {
    const auto status = FileStatus::ofEntry(name, parent);
    return status && status->isSameItemAs(seen);
  }
};

/// The removal of what one item holds.
class Removal {
 public:
  Removal(const FileStatus& around, const std::function<bool()>& shouldStop)
      : around_(around), shouldStop_(shouldStop) {}

  TrashRemovalTally run(const HeldItem& item, const FileStatus& seen) {
    if (!seen.isOnVolumeOf(around_)) {
      fail(TrashRemovalProblem::entryOnOtherVolume);
    } else if (const auto folder = Descriptor::openFolder(".", item.descriptor().get())) {
      empty(*folder, {item.place().folder(), item.place().name(), seen});
    } else {
      fail(TrashRemovalProblem::folderNotOpened, folder.error().code);
    }
    return std::move(tally_);
  }

 private:
  void fail(TrashRemovalProblem problem, int errorCode = 0) {
    ++tally_.failureCount;
    if (!tally_.firstFailure) tally_.firstFailure = {problem, errorCode};
  }

  bool interrupt(TrashRemovalInterruption interruption, TrashRemovalProblem problem) {
    tally_.interruption = interruption;
    fail(problem);
    return false;
  }

  /// Whether the removal may go on.
  bool checkpoint() {
    entriesSinceCheckpoint_ = 0;
    if (shouldStop_()) return interrupt(TrashRemovalInterruption::stopped, TrashRemovalProblem::stopped);
    for (const ChainLink& link : chain_)
      if (!link.isInPlace())
        return interrupt(TrashRemovalInterruption::movedDuringRemoval, TrashRemovalProblem::moved);
    return true;
  }

  void empty(const Descriptor& folder, const ChainLink& link) {
    const auto names = FolderNames::in(folder.get());
    if (!names) return fail(TrashRemovalProblem::folderNotListed, names.error().code);
    chain_.push_back(link);
    bool goesOn = names->size() == 0 || checkpoint();
    // Some programs keep their caches read-only, so that nobody writes to them by mistake.
    if (goesOn && link.seen.isOwn() && (link.seen.permissions & 0300) != 0300)
      static_cast<void>(files::makeWritable(folder));
    for (size_t index = 0; goesOn && index < names->size(); ++index) {
      if (entriesSinceCheckpoint_ >= entriesBetweenCheckpoints && !checkpoint()) break;
      remove((*names)[index], folder);
      ++entriesSinceCheckpoint_;
      goesOn = !tally_.interruption;
    }
    chain_.pop_back();
  }

  void remove(const char* name, const Descriptor& parent) {
    // Most are files, and this is all that they take. It never removes a folder or anything mounted.
    const auto removed = files::removeFile(name, parent.get());
    if (removed || removed.error().code == ENOENT) return noteRemoval(removed);
    const auto status = FileStatus::ofEntry(name, parent.get());
    if (!status) return failUnlessGone(TrashRemovalProblem::entryUnreadable, status.error());
    if (!status->isOnVolumeOf(around_)) return fail(TrashRemovalProblem::entryOnOtherVolume);
    if (!status->isFolder()) return noteRemoval(removed);
    removeFolder(name, parent, *status);
  }

  /// Somebody may move a folder out of the item while it's being emptied, and then what is removed from it
  /// would lie outside. So nobody gets to know the name that it has by then.
  void removeFolder(const char* name, const Descriptor& parent, const FileStatus& status) {
    if (chain_.size() == deepestLevel) return fail(TrashRemovalProblem::nestedTooDeeply);
    const Path hidden = files::temporaryBeside(Path(name));
    const auto renamed = files::renameEntry(name, parent.get(), hidden.c_str());
    // Some folders of layered volumes keep their names. Nobody else can move them, either.
    if (!renamed && renamed.error().code != EXDEV)
      return failUnlessGone(TrashRemovalProblem::entryNotRemoved, renamed.error());
    const char* const current = renamed ? hidden.c_str() : name;

    const auto failuresBefore = tally_.failureCount;
    emptyFolder({parent.get(), current, status});
    if (tally_.failureCount == failuresBefore) noteRemoval(files::removeEmptyFolder(current, parent.get()));
    if (renamed && tally_.failureCount > failuresBefore)
      (void)files::renameEntry(current, parent.get(), name);
  }

  void emptyFolder(const ChainLink& link) {
    const auto folder = Descriptor::openFolder(link.name, link.parent);
    if (!folder) return fail(TrashRemovalProblem::folderNotOpened, folder.error().code);
    const auto opened = FileStatus::ofDescriptor(folder->get());
    if (!opened || !opened->isSameItemAs(link.seen) || !opened->isOnSameVolumeAs(link.seen))
      return fail(TrashRemovalProblem::folderChanged);
    empty(*folder, link);
  }

  void noteRemoval(const std::expected<void, FileError>& removed) {
    if (!removed) return failUnlessGone(TrashRemovalProblem::entryNotRemoved, removed.error());
    tally_.removedAnyEntry = true;
  }

  void failUnlessGone(TrashRemovalProblem problem, const FileError& error) {
    if (error.code != ENOENT) fail(problem, error.code);
  }

  const FileStatus around_;
  const std::function<bool()>& shouldStop_;
  TrashRemovalTally tally_;
  std::vector<ChainLink> chain_;  ///< The item first.
  int entriesSinceCheckpoint_ = 0;
};

}  // namespace

std::string TrashRemovalFailure::text() const {
  const std::string text(rawValue(problem));
  return errorCode ? text + " (NSPOSIXErrorDomain " + std::to_string(errorCode) + ")" : text;
}

TrashRemovalTally TrashTreeRemover::removeContents(const HeldItem& folder) const {
  const auto around = FileStatus::ofDescriptor(folder.place().folder()), seen = folder.status();
  if (!around || !seen)
    return {.failureCount = 1,
            .firstFailure = TrashRemovalFailure{TrashRemovalProblem::folderNotOpened,
                                                (around ? seen : around).error().code}};
  return Removal(*around, shouldStop_).run(folder, *seen);
}
