#include <algorithm>
#include <climits>
#include <cstdint>
#include <cstdio>
#include <cstring>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <vector>

#include "foundation/FileAttributes.h"
#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/FolderNames.h"
#include "foundation/HeldItem.h"
#include "foundation/Leftovers.h"

// `files::move`, of which most is the road between two volumes. There at least one of the two places holds
// the whole item at every moment.

namespace files {
namespace {

using Result = std::expected<void, FileError>;

std::unexpected<FileError> lastFailure(const Path& path) {
  return std::unexpected(FileError::last(path));
}

/// An entry, named from an open folder or, with AT_FDCWD, by its path.
struct Entry {
  int folder;
  Path name;

  static Entry at(const Path& path) { return {AT_FDCWD, path}; }
  static Entry at(const HeldPlace& place) { return {place.folder(), Path(place.name())}; }

  Entry temporaryBeside() const { return {folder, files::temporaryBeside(name)}; }
  /// The folder that holds it.
  Entry around() const { return {folder, name.parent() / "."}; }

  std::expected<FileStatus, FileError> status() const {
    auto found = FileStatus::ofEntry(name.c_str(), folder);
    if (!found) found.error().path = name;
    return found;
  }
  std::expected<Descriptor, FileError> open(int flags, mode_t mode = 0) const {
    return Descriptor::openEntry(name.c_str(), folder, flags | O_NOFOLLOW | O_NONBLOCK, mode);
  }
};

/// Fails when `entry` leads to anything but what is open as `item`.
Result verify(const Entry& entry, const Descriptor& item) {
  const auto found = entry.status();
  if (!found) return std::unexpected(found.error());
  const auto held = FileStatus::ofDescriptor(item.get());
  if (!held || !held->isSameItemAs(*found)) return std::unexpected(FileError{ESTALE, entry.name});
  return {};
}

/// Fails unless nothing has that name. Where nobody can tell, something may.
Result expectFree(const Entry& entry) {
  const auto status = entry.status();
  if (status) return std::unexpected(FileError{EEXIST, entry.name});
  return status.error().code == ENOENT ? Result() : std::unexpected(status.error());
}

Result moveByName(const Entry& from, const Entry& to);

/// Whether the item has gone from elsewhere than `from`.
bool wasReplacedAfterLeaving(const Entry& from, const Descriptor& item) {
  constexpr std::string_view deleted = " (deleted)";
  const Path place = placeOf(item.get());
  const auto folder = from.around().open(O_PATH);
  return folder && place.bytes().ends_with(deleted)
         && place != placeOf(folder->get()) / (std::string(from.name.name()) + std::string(deleted));
}

/// Makes sure that the item was moved, and not another one that took its name just before. That one gets
/// back, unless there is a third one by now. What somebody has saved in the new place since stays.
Result verifyMoved(const Descriptor& item, const Entry& from, const Entry& to) {
  if (verify(to, item) || wasReplacedAfterLeaving(from, item)) return {};
  moveByName(to, from);
  return std::unexpected(FileError{ESTALE, from.name});
}

/// Takes this name from a file that has another one, too. `file` holds it. What somebody else saves under the
/// name in this moment gets it back, and the error is ESTALE.
Result removeName(const Entry& entry, const Descriptor& file) {
  const Entry aside = entry.temporaryBeside();
  Result renamed;
  if (renameat(entry.folder, entry.name.c_str(), aside.folder, aside.name.c_str()) != 0)
    renamed = lastFailure(entry.name);
  const auto there = verify(aside, file);
  if (!renamed && !there) return renamed;
  if (there) {
    unlinkat(aside.folder, aside.name.c_str(), 0);
    return {};
  }
  moveByName(aside, entry);
  return std::unexpected(FileError{ESTALE, entry.name});
}

/// Moves a file that is open as `file` by giving it a second name, which never replaces anything.
Result moveByLinking(const Descriptor& file, const Entry& from, const Entry& to) {
  const auto before = FileStatus::ofDescriptor(file.get());
  if (linkat(from.folder, from.name.c_str(), to.folder, to.name.c_str(), 0) != 0) {
    auto failure = lastFailure(to.name);
    if (!verify(to, file)) return failure;
  }
  auto moved = removeName(from, file);
  // The system keeps what it was told of the file under one name while that changes under the other.
  struct statx status;
  statx(to.folder, to.name.c_str(), AT_SYMLINK_NOFOLLOW | AT_STATX_FORCE_SYNC, STATX_BASIC_STATS, &status);
  if (moved || !verify(from, file)) return moved;
  const auto second = to.open(O_PATH);
  const auto found = second ? FileStatus::ofDescriptor(second->get()) : std::unexpected(second.error());
  if (before && found && found->size == before->size && found->modified == before->modified)
    static_cast<void>(removeName(to, *second));
  return moved;
}

/// The road for file systems that don't know RENAME_NOREPLACE. Where files can have no second name, either,
/// what is saved in the new place in the same moment is lost. Nothing empty may keep that place free: a
/// program behind the disk may store it later, over what was moved, or refuse to put a folder there. A folder
/// can take the place of nothing but an empty folder.
Result moveByLooking(const Descriptor& item, const Entry& from, const Entry& to) {
  const auto status = FileStatus::ofDescriptor(item.get());
  if (!status) return std::unexpected(status.error());
  if (!status->isFolder()) {
    auto moved = moveByLinking(item, from, to);
    if (moved || moved.error().code == EEXIST || moved.error().code == ESTALE) return moved;
  }
  if (auto free = expectFree(to); !free) return free;
  if (renameat(from.folder, from.name.c_str(), to.folder, to.name.c_str()) != 0)
    return lastFailure(from.name);
  return verifyMoved(item, from, to);
}

Result renameWithoutReplacing(const Entry& from, const Entry& to) {
  if (renameat2(from.folder, from.name.c_str(), to.folder, to.name.c_str(), RENAME_NOREPLACE) == 0) return {};
  return lastFailure(errno == EEXIST ? to.name : from.name);
}

/// EINVAL also stands for a folder that should move into itself; that fails again.
bool isUnknown(const Result& renamed) {
  return !renamed && (renamed.error().code == EINVAL || renamed.error().code == ENOSYS);
}

/// Moves within one volume; fails with EXDEV when there are two.
Result moveByName(const Entry& from, const Entry& to) {
  auto moved = renameWithoutReplacing(from, to);
  if (!isUnknown(moved)) return moved;
  const auto item = from.open(O_PATH);
  return item ? moveByLooking(*item, from, to) : std::unexpected(item.error());
}

/// The same for what is open as `item`, and nothing else.
Result moveHeldByName(const Descriptor& item, const Entry& from, const Entry& to) {
  if (auto there = verify(from, item); !there) return there;
  auto moved = renameWithoutReplacing(from, to);
  if (isUnknown(moved)) {
    moved = moveByLooking(item, from, to);
  } else if (moved) {
    moved = verifyMoved(item, from, to);
  }
  // A server can have done it though its answer was lost.
  if (!moved && verify(to, item) && !verify(from, item)) return {};
  return moved;
}

/// Calls `use` for each entry of the folder until one fails.
template <class Use>
Result forEachEntry(const Descriptor& folder, Use use) {
  const auto names = FolderNames::in(folder.get());
  if (!names) return std::unexpected(names.error());
  for (const char* name : *names)
    if (auto used = use(Entry{folder.get(), Path(name)}); !used) return used;
  return {};
}

/// The state of an item and of all that it holds, to see later whether it's still the same.
class Survey {
 public:
  static std::expected<Survey, FileError> of(const Entry& item) {
    // What another volume shows inside the item isn't part of it, and must never be emptied; an item
    // that is itself a mounted volume cannot be moved at all.
    const auto around = item.around().status();
    if (!around) return std::unexpected(around.error());
    Survey survey(around->mount);
    if (auto done = survey.add(item); !done) return std::unexpected(done.error());
    std::ranges::sort(survey.stamps_);
    return survey;
  }

  bool operator==(const Survey& other) const { return stamps_ == other.stamps_; }

 private:
  struct Stamp {
    std::optional<Date> created;
    std::int64_t size;
    Date modified;

    auto operator<=>(const Stamp&) const = default;
  };

  explicit Survey(std::uint64_t mount) : mount_(mount) {}

  Result add(const Entry& entry) {
    const auto status = FileStatus::ofEntry(entry.name.c_str(), entry.folder);
    if (!status) return std::unexpected(status.error());
    if (status->mount != mount_) return std::unexpected(FileError{EBUSY, entry.name});
    stamps_.push_back({status->created, status->size, status->modified});
    if (!status->isFolder()) return {};
    // Better to fail now than when half of the original is removed.
    if (status->owner != geteuid() && faccessat(entry.folder, entry.name.c_str(), W_OK, AT_EACCESS) != 0)
      return lastFailure(entry.name);
    const auto folder = entry.open(O_RDONLY | O_DIRECTORY);
    if (!folder) return std::unexpected(folder.error());
    return forEachEntry(*folder, [&](const Entry& inner) { return add(inner); });
  }

  std::vector<Stamp> stamps_;
  std::uint64_t mount_;
};

/// Empties a folder as far as it can, also where nobody has write permission.
void empty(const Descriptor& folder) {
  fchmod(folder.get(), 0700);
  forEachEntry(folder, [](const Entry& inner) -> Result {
    if (unlinkat(inner.folder, inner.name.c_str(), 0) == 0 || errno != EISDIR) return {};
    if (const auto opened = inner.open(O_RDONLY | O_DIRECTORY)) empty(*opened);
    unlinkat(inner.folder, inner.name.c_str(), AT_REMOVEDIR);
    return {};
  });
}

/// Removes what is open as `item` and no longer needed. Where others may rename it, another item can have its
/// name, and must keep what it holds.
void remove(const Descriptor& item, const Entry& entry) {
  if (const auto folder = Descriptor::openFolder(".", item.get())) empty(*folder);
  if (unlinkat(entry.folder, entry.name.c_str(), 0) != 0)
    unlinkat(entry.folder, entry.name.c_str(), AT_REMOVEDIR);
}

/// The permissions that the copy may have: rights lent by an owner must not come from another one.
mode_t permissionsFor(const struct stat& status, bool keepsOwner) {
  return status.st_mode & (keepsOwner ? 07777 : 01777);
}

Result copyAttributes(const Descriptor& from, const Descriptor& to, const struct stat& status) {
  // The owner first: changing it takes away some of the rest.
  const bool keepsOwner = fchown(to.get(), status.st_uid, status.st_gid) == 0;
  if (auto copied = copyExtendedAttributes(from, to); !copied) return copied;
  if (fchmod(to.get(), permissionsFor(status, keepsOwner)) != 0 && !isOnlyUnsupported(errno))
    return std::unexpected(FileError::last());
  const timespec dates[] = {status.st_atim, status.st_mtim};
  if (futimens(to.get(), dates) != 0) return std::unexpected(FileError::last());
  return {};
}

/// Copies the stretches that hold data; the holes between them take no space in the copy either.
Result copyContent(const Descriptor& from, const Descriptor& to, off_t size) {
  if (ftruncate(to.get(), size) != 0) return std::unexpected(FileError::last());
  std::string buffer(static_cast<size_t>(std::min<off_t>(size, 1024 * 1024)), '\0');
  off_t at = 0;
  while ((at = lseek(from.get(), at, SEEK_DATA)) >= 0) {
    const off_t end = lseek(from.get(), at, SEEK_HOLE);
    while (at < end) {
      const size_t wanted = std::min<size_t>(buffer.size(), static_cast<size_t>(end - at));
      const ssize_t count = pread(from.get(), buffer.data(), wanted, at);
      if (count == 0) return std::unexpected(FileError{EBUSY});  // Someone just made it shorter.
      if (count < 0) return std::unexpected(FileError::last());
      for (ssize_t done = 0; done < count;) {
        const ssize_t written =
            pwrite(to.get(), buffer.data() + done, static_cast<size_t>(count - done), at + done);
        if (written <= 0) return std::unexpected(FileError{written == 0 ? EIO : errno});
        done += written;
      }
      at += count;
    }
  }
  if (errno != ENXIO) return std::unexpected(FileError::last());  // ENXIO: no more data.
  return {};
}

/// `made` holds the copy as soon as there is one, also when it fails later.
Result copy(const Entry& from, const Entry& to, Descriptor& made);

Result copyFolder(const Entry& from, const Entry& to, const struct stat& status, Descriptor& made) {
  const auto source = from.open(O_RDONLY | O_DIRECTORY);
  if (!source) return std::unexpected(source.error());
  if (mkdirat(to.folder, to.name.c_str(), 0700) != 0) return lastFailure(to.name);
  auto target = to.open(O_RDONLY | O_DIRECTORY);
  const auto opened = target ? FileStatus::ofDescriptor(target->get()) : std::unexpected(target.error());
  if (!opened) return std::unexpected(opened.error());
  // Others may have put a folder of theirs there, and would read what comes into it.
  if (!opened->isOwn()) return std::unexpected(FileError{EPERM, to.name});
  made = *std::move(target);
  const auto copyInner = [&](const Entry& inner) {
    Descriptor innerMade;
    return copy(inner, {made.get(), inner.name}, innerMade);
  };
  if (auto copied = forEachEntry(*source, copyInner); !copied) return copied;
  return copyAttributes(*source, made, status);
}

Result copyFile(const Entry& from, const Entry& to, const struct stat& status, Descriptor& made) {
  const auto source = from.open(O_RDONLY);
  if (!source) return std::unexpected(source.error());
  auto target = to.open(O_WRONLY | O_CREAT | O_EXCL, ownerOnly);
  if (!target) return std::unexpected(target.error());
  made = *std::move(target);
  if (auto copied = copyContent(*source, made, status.st_size); !copied) return copied;
  if (auto copied = copyAttributes(*source, made, status); !copied) return copied;
  return made.finishWriting();
}

Result copyLink(const Entry& from, const Entry& to) {
  std::string target(PATH_MAX, '\0');
  const ssize_t length = readlinkat(from.folder, from.name.c_str(), target.data(), target.size());
  if (length < 0) return lastFailure(from.name);
  target.resize(static_cast<size_t>(length));
  if (symlinkat(target.c_str(), to.folder, to.name.c_str()) != 0) return lastFailure(to.name);
  return {};
}

Result copy(const Entry& from, const Entry& to, Descriptor& made) {
  struct stat status;
  if (fstatat(from.folder, from.name.c_str(), &status, AT_SYMLINK_NOFOLLOW) != 0)
    return lastFailure(from.name);
  if (S_ISDIR(status.st_mode)) return copyFolder(from, to, status, made);
  if (S_ISREG(status.st_mode)) return copyFile(from, to, status, made);

  if (S_ISLNK(status.st_mode)) {
    if (auto copied = copyLink(from, to); !copied) return copied;
  } else if (mknodat(to.folder, to.name.c_str(), status.st_mode, status.st_rdev) != 0) {
    return lastFailure(to.name);
  }
  auto held = Descriptor::holdingEntry(to.name.c_str(), to.folder);
  const auto found = held ? FileStatus::ofDescriptor(held->get()) : std::unexpected(held.error());
  if (!found) return std::unexpected(found.error());
  if (found->isFolder()) return std::unexpected(FileError{ESTALE, to.name});  // Somebody else's.
  made = *std::move(held);
  const bool keepsOwner =
      fchownat(to.folder, to.name.c_str(), status.st_uid, status.st_gid, AT_SYMLINK_NOFOLLOW) == 0;
  if (!S_ISLNK(status.st_mode)
      && fchmodat(to.folder, to.name.c_str(), permissionsFor(status, keepsOwner), 0) != 0
      && !isOnlyUnsupported(errno))
    return lastFailure(to.name);
  const timespec dates[] = {status.st_atim, status.st_mtim};
  if (utimensat(to.folder, to.name.c_str(), dates, AT_SYMLINK_NOFOLLOW) != 0) return lastFailure(to.name);
  return {};
}

/// Copies `from` to `to` and returns when the copy would survive a power cut. Gives back what holds the copy.
std::expected<Descriptor, FileError> copyDurably(const Entry& from, const Entry& to) {
  const Entry draft = to.temporaryBeside();
  const auto folder = to.around().open(O_RDONLY | O_DIRECTORY);
  if (!folder) return std::unexpected(folder.error());

  Descriptor made;
  auto done = copy(from, draft, made);
  if (done && syncfs(folder->get()) != 0) done = lastFailure(to.name);
  if (done) done = moveHeldByName(made, draft, to);
  if (!done) {
    remove(made, draft);
    return std::unexpected(done.error());
  }
  if (fsync(folder->get()) == 0 || errno == EINVAL) return made;
  done = lastFailure(to.name);
  remove(made, to);
  return std::unexpected(done.error());
}

Result moveBetweenVolumes(const Descriptor& item, const Entry& from, const Entry& to) {
  // Known at the end anyway, but only after a long copy.
  if (auto free = expectFree(to); !free) return free;
  const auto survey = Survey::of(from);
  if (!survey) return std::unexpected(survey.error());
  const auto copied = copyDurably(from, to);
  if (!copied) return std::unexpected(copied.error());
  const auto copy = to.status();

  // Under a name of its own nobody adds to the original while it's being removed.
  const Entry aside = from.temporaryBeside();
  if (auto moved = moveHeldByName(item, from, aside); !moved) {
    // Otherwise the copy may be all that people can find.
    if (verify(from, item)) remove(*copied, to);
    return moved;
  }
  const auto there = to.status();
  if (copy && there && there->isSameItemAs(*copy) && Survey::of(aside) == survey) {
    remove(item, aside);
    return {};
  }
  // Both stay when the changed original cannot get its name back: neither may be lost.
  if (auto back = moveByName(aside, from); !back) return back;
  remove(*copied, to);
  return std::unexpected(FileError{EBUSY, from.name});
}

Result moveHeld(const Descriptor& item, const Entry& from, const Entry& to) {
  auto moved = moveHeldByName(item, from, to);
  if (moved || moved.error().code != EXDEV) return moved;
  return moveBetweenVolumes(item, from, to);
}

}  // namespace

std::expected<void, FileError> move(const Path& from, const Path& to) {
  const auto item = Descriptor::holding(from);
  if (!item) return std::unexpected(item.error());
  return moveHeld(*item, Entry::at(from), Entry::at(to));
}

std::expected<void, FileError> move(const HeldItem& item, const HeldPlace& to) {
  return moveHeld(item.descriptor(), Entry::at(item.place()), Entry::at(to));
}

std::expected<void, FileError> renameEntry(const char* name, int folder, const char* newName) {
  return moveByName({folder, Path(name)}, {folder, Path(newName)});
}

std::expected<void, FileError> remove(const HeldItem& item) {
  const auto status = item.status();
  if (!status) return std::unexpected(status.error());
  const auto removeAt = [&](const Entry& entry) {
    return status->isFolder() ? removeEmptyFolder(entry.name.c_str(), entry.folder)
                              : removeFile(entry.name.c_str(), entry.folder);
  };
  // Under a name of its own no other item can be removed in its place.
  const Entry place = Entry::at(item.place());
  const Entry aside = {place.folder, removedBeside(place.name, status->inode)};
  const auto moved = moveHeldByName(item.descriptor(), place, aside);
  // Some folders of layered volumes keep their names; in their place nothing but an empty one could go. And
  // a disk may be too full for another name, but not for one less.
  const bool keepsName = !moved
                         && ((moved.error().code == EXDEV && status->isFolder())
                             || (moved.error().isOfFullDisk() && verify(place, item.descriptor())));
  if (keepsName) return removeAt(place);
  if (!moved) return moved;
  auto removed = removeAt(aside);
  if (!removed && removed.error().code == ENOENT) return {};  // Taken for a leftover.
  if (!removed) moveByName(aside, place);
  return removed;
}

}  // namespace files
