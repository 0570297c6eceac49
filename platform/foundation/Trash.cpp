#include "foundation/Trash.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <ctime>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/FolderNames.h"
#include "foundation/HeldItem.h"
#include "foundation/HomeMoves.h"
#include "foundation/HostFolders.h"
#include "foundation/Uuid.h"
#include "foundation/Volume.h"

// The layout is the one that freedesktop.org's file managers share: the items lie in "files", and beside it
// "info" holds a note for each, of the same name plus ".trashinfo". A note is made before its item moves in
// and removed after it has left, so that whatever stops us, no item of ours is without one.

namespace {

constexpr std::string_view noteExtension = ".trashinfo";
constexpr std::string_view sharedName = ".Trash";
constexpr std::uint64_t longestNote = 64 * 1024;

std::string ownName() {
  return ".Trash-" + std::to_string(getuid());
}

std::unexpected<FileError> failure(int code, const Path& path) {
  return std::unexpected(FileError{code, path});
}

/// The places at the root of a volume where a Trash of this user may be: below the one that an administrator
/// made for everyone, and one of the user's own.
std::array<Path, 2> trashesAtRoot(const Path& volume) {
  return {volume / sharedName / std::to_string(getuid()), volume / ownName()};
}

/// The one to use: the first, if that is safe.
Path trashAtRoot(const Path& volume) {
  const Path shared = volume / sharedName;
  const auto [inShared, own] = trashesAtRoot(volume);
  const auto status = FileStatus::of(shared);
  // Without the sticky bit everyone could rename everyone's.
  if (!status || !status->isFolder() || !(status->permissions & 01000)) return own;
  // Anyone can make a folder of that name there.
  const auto found = FileStatus::of(inShared);
  const bool isUsable = found ? found->isFolder() && found->isOwn() : isWritableFolder(shared);
  return isUsable ? inShared : own;
}

/// The volume's root, for a Trash that lies there. Notes name places relative to it.
std::optional<Path> volumeRoot(const Path& trash) {
  if (trash.name() == ownName()) return trash.parent();
  if (trash.parent().name() == sharedName) return trash.parent().parent();
  return std::nullopt;
}

/// "name.txt", "name 2.txt", "name 3.txt" …, cut so that the name of the note still fits.
std::string numberedName(const Path& item, int number, size_t longestName) {
  std::string_view name = item.name();
  const std::string_view extension = item.extension();
  std::string ending = number == 1 ? "" : " " + std::to_string(number);
  if (!extension.empty() && extension.size() < longestName / 4) {
    ending += "." + std::string(extension);
    name.remove_suffix(extension.size() + 1);
  }
  size_t length = std::min(name.size(), longestName - noteExtension.size() - ending.size());
  // Not in the middle of a character.
  while (length > 1 && length < name.size() && (name[length] & 0xC0) == 0x80) --length;
  // Disks of Windows take no name that ends so.
  while (length > 1 && length < name.size() && (name[length - 1] == ' ' || name[length - 1] == '.')) --length;
  return std::string(name.substr(0, length)) + ending;
}

/// Free names for an item in a Trash. Folders called "build" come by the hundred: so it doesn't try one
/// number after the other, but looks for the end of the numbers that are taken.
class FreeNames {
 public:
  FreeNames(const Path& item, const HeldPlace& trash, size_t longestName, int& taken)
      : item_(item), trash_(trash), longestName_(longestName), taken_(taken) {}

  HeldPlace next() {
    int free = taken_ + 1;
    for (int step = 1; !isFree(free); step *= 2) {
      taken_ = free;
      free += step;
    }
    while (free - taken_ > 1) {
      const int middle = taken_ + (free - taken_) / 2;
      (isFree(middle) ? free : taken_) = middle;
    }
    taken_ = free;  // If it weren't, nobody would ask again.
    return numbered(free);
  }

 private:
  HeldPlace numbered(int number) const { return trash_.beside(numberedName(item_, number, longestName_)); }
  /// Another program's item without a note keeps its name, and must not get ours.
  bool isFree(int number) const { return !numbered(number).status(); }

  const Path& item_;
  const HeldPlace& trash_;
  const size_t longestName_;
  int& taken_;
};

/// As notes have it: what the clocks show, without a zone. The later of two dates is the greater text.
std::string noteDate(Date date) {
  const auto seconds = static_cast<time_t>(std::floor(date.unixSeconds()));
  tm local;
  tzset();
  localtime_r(&seconds, &local);
  std::array<char, 32> text;
  return {text.data(), strftime(text.data(), text.size(), "%Y-%m-%dT%H:%M:%S", &local)};
}

/// What a note says after `key`; nothing when it doesn't have it.
std::optional<std::string_view> valueInNote(std::string_view note, std::string_view key) {
  const std::string beginning = "\n" + std::string(key) + "=";
  const size_t start = note.find(beginning);
  if (start == std::string_view::npos) return std::nullopt;
  note.remove_prefix(start + beginning.size());
  return note.substr(0, note.find('\n'));
}

/// The path in a note, decoded.
std::optional<Path> pathInNote(std::string_view note) {
  const auto value = valueInNote(note, "Path");
  if (!value) return std::nullopt;
  const bool isRelative = !value->starts_with('/');
  std::string url = isRelative ? "file:///" : "file://";
  for (const char character : *value) {
    // Some programs leave these as they are; in a URL they would end the path.
    if (character == '?') {
      url += "%3F";
    } else if (character == '#') {
      url += "%23";
    } else {
      url += character;
    }
  }
  auto path = Path::fromFileUrl(url);
  if (path && isRelative) return Path(path->bytes().substr(1));
  return path;
}

/// The note of an item, as seen from the folder of the items. So nothing leads to the note of another Trash.
std::string noteOf(std::string_view item) {
  return "../info/" + std::string(item) + std::string(noteExtension);
}

struct Note {
  FileStatus file;
  std::string text;
};

std::optional<Note> readNote(const Trash& trash, const Path& trashed) {
  const auto anyPlace = trashed.parent() == trash.folder() ? trash.hold() : failure(EINVAL, trashed);
  if (!anyPlace) return std::nullopt;
  const auto file = Descriptor::openEntry(noteOf(trashed.name()).c_str(), anyPlace->folder(),
                                          O_RDONLY | O_NOFOLLOW | O_NONBLOCK);
  const auto status = file ? FileStatus::ofDescriptor(file->get()) : std::unexpected(file.error());
  if (!status || !status->isFile()) return std::nullopt;
  auto text = files::readToEnd(*file, longestNote);
  return text ? std::optional(Note{*status, *std::move(text)}) : std::nullopt;
}

std::expected<void, FileError> removeNote(const HeldPlace& trashed) {
  return files::removeFile(noteOf(trashed.path().name()).c_str(), trashed.folder());
}

/// The same place, reached without links; what lies there may be one.
std::expected<Path, FileError> withoutLinks(const Path& place) {
  const auto folder = files::realPath(place.parent());
  if (!folder) return std::unexpected(folder.error());
  Path real = *folder / place.name();
  if (real != real.standardized()) return failure(EINVAL, place);  // "/", "." or "..".
  return real;
}

/// Fails unless the folder is there and belongs to the user. A relative path starts in `around`.
std::expected<void, FileError> verifyOwnFolder(const Path& folder, int around = AT_FDCWD) {
  const auto status = FileStatus::ofEntry(folder.c_str(), around);
  if (!status) return failure(status.error().code, folder);
  if (!status->isFolder()) return failure(ENOTDIR, folder);
  if (!status->isOwn()) return failure(EPERM, folder);
  return {};
}

std::expected<void, FileError> makeOwnFolder(const Path& folder, int around = AT_FDCWD) {
  auto verified = verifyOwnFolder(folder, around);
  if (verified || verified.error().code != ENOENT) return verified;
  if (mkdirat(around, folder.c_str(), 0700) != 0 && errno != EEXIST) return failure(errno, folder);
  return verifyOwnFolder(folder, around);
}

}  // namespace

Trash Trash::ofHome() {
  return Trash(files::resolvingLinks(HostFolders().desktopData() / "Trash") / "files");
}

std::expected<Trash, FileError> Trash::holding(const Path& place) {
  const auto status = FileStatus::of(place);
  if (!status) return std::unexpected(status.error());
  const Trash home = ofHome();
  Path existing = home.folder();
  auto around = FileStatus::followingLinks(existing);
  while (!around) around = FileStatus::followingLinks(existing = existing.parent());
  if (status->isOnVolumeOf(*around)) return home;
  const auto volume = Volume::holding(place);
  if (!volume) return std::unexpected(volume.error());
  return Trash(trashAtRoot(volume->mountPoint) / "files");
}

std::optional<Trash> Trash::containing(const Path& trashed, const Trash& home) {
  const auto place = withoutLinks(trashed);
  if (!place || place->bytes().contains('\0')) return std::nullopt;
  const Path folder = place->parent();
  if (folder == home.folder()) return home;
  const auto volume = Volume::holding(folder);
  if (!volume) return std::nullopt;
  for (const Path& trash : trashesAtRoot(volume->mountPoint))
    if (folder == trash / "files") return Trash(folder);
  return std::nullopt;
}

bool Trash::isPossible() const {
  Path existing = folder_;
  while (!itemExists(existing)) existing = existing.parent();
  // On some disks of Windows, and on servers, everybody may write into everybody's.
  return isWritableFolder(existing) && (!folder_.parent().holds(existing) || verifyOwnFolder(existing));
}

bool Trash::belongsToAdministrator() const {
  const Path trash = folder_.parent();
  return !volumeRoot(trash)
         && std::ranges::any_of(std::array{trash, folder_, trash / "info"}, [](const Path& each) {
              const auto status = FileStatus::of(each);
              return status && status->owner == 0 && !status->isOwn();
            });
}

std::expected<void, FileError> Trash::ensure() const {
  const Path trash = folder_.parent();
  auto made = volumeRoot(trash) ? std::expected<void, FileError>() : files::makeFolders(trash.parent());
  if (made) made = makeOwnFolder(trash);
  if (!made) return made;
  // From here on another folder may have its name.
  const auto place = HeldPlace::at(folder_);
  if (!place) return std::unexpected(place.error());
  made = verifyOwnFolder(Path("."), place->folder());
  for (const char* each : {place->name(), "info"})
    if (made) made = makeOwnFolder(Path(each), place->folder());
  return made;
}

std::expected<void, FileError> Trash::tryOut() const {
  const auto made = ensure();
  const auto anyPlace = made ? hold() : std::unexpected(made.error());
  if (!anyPlace) return std::unexpected(anyPlace.error());
  const std::string note = noteOf(Uuid::random().text());
  const auto written = files::writeNew(note.c_str(), anyPlace->folder(), noteTextFor(folder_));
  static_cast<void>(files::removeFile(note.c_str(), anyPlace->folder()));
  return written;
}

std::expected<HeldPlace, FileError> Trash::hold() const {
  auto anyPlace = HeldPlace::at(folder_ / "any");
  if (!anyPlace) return anyPlace;
  // Asked of what is held: another folder may have its name by now.
  for (const char* each : {".", ".."})
    if (auto own = verifyOwnFolder(Path(each), anyPlace->folder()); !own) return std::unexpected(own.error());
  return anyPlace;
}

std::expected<Path, FileError> Trash::moveIn(const Path& item) const {
  const auto place = withoutLinks(item);
  if (!place) return std::unexpected(place.error());
  if (place->holds(folder_)) return failure(EINVAL, item);
  const auto held = HeldItem::at(*place);
  if (!held) return std::unexpected(held.error());
  const auto opened = open();
  if (!opened) return std::unexpected(opened.error());
  int taken = 0;
  const auto moved = moveIn(*held, *opened, taken);
  if (!moved) return std::unexpected(moved.error());
  return moved->path();
}

std::expected<Trash::Opened, FileError> Trash::open() const {
  if (auto made = ensure(); !made) return std::unexpected(made.error());
  auto place = hold();
  if (!place) return std::unexpected(place.error());
  const auto status = FileStatus::ofDescriptor(place->folder());
  if (!status) return std::unexpected(status.error());
  const auto volume = Volume::holdingDescriptor(place->folder(), *status);
  const long longestName = fpathconf(place->folder(), _PC_NAME_MAX);
  return Opened{.anyPlace = *std::move(place),
                .status = *status,
                .longestName = longestName > 0 ? static_cast<size_t>(longestName) : 255,
                .isOnDisk = volume && volume->isDisk};
}

std::expected<HeldPlace, FileError> Trash::moveIn(const HeldItem& item, const Opened& opened,
                                                  int& taken) const {
  const std::string note = noteTextFor(item.path());
  FreeNames names(item.path(), opened.anyPlace, opened.longestName, taken);
  for (;;) {
    HeldPlace to = names.next();
    if (auto written = files::writeNew(noteOf(to.path().name()).c_str(), to.folder(), note); !written) {
      if (written.error().code == EEXIST) continue;
      static_cast<void>(removeNote(to));
      return std::unexpected(written.error());
    }
    auto moved = files::move(item, to);
    if (moved) return to;
    if (moved.error().code == EEXIST && item.isAt(item.place())) {
      static_cast<void>(removeNote(to));
      continue;
    }
    // A server can have moved it, or do so later, and only its answer was lost. Without its note nobody would
    // find it. `tidy` takes that if nothing came.
    if (opened.isOnDisk) forget(to);
    return std::unexpected(moved.error());
  }
}

std::expected<void, FileError> Trash::moveBack(const Path& trashed, const Path& destination) const {
  if (trashed.parent() != folder_) return failure(EINVAL, trashed);
  const auto anyPlace = hold();
  const auto item =
      anyPlace ? HeldItem::at(anyPlace->beside(trashed.name())) : std::unexpected(anyPlace.error());
  if (!item) return std::unexpected(item.error());
  const auto path = withoutLinks(destination);
  if (!path) return std::unexpected(path.error());
  const auto place = HeldPlace::at(*path);
  if (!place) return std::unexpected(place.error());
  const auto moved = files::move(*item, *place);
  if (moved) forget(item->place());
  return moved;
}

void Trash::forget(const Path& trashed) const {
  if (trashed.parent() != folder_) return;
  if (const auto anyPlace = hold()) forget(anyPlace->beside(trashed.name()));
}

void Trash::forget(const HeldPlace& trashed) {
  const auto status = trashed.status();
  if (!status && status.error().code == ENOENT) static_cast<void>(removeNote(trashed));
}

void Trash::mendNote(const Path& trashed, const Path& original) const {
  const auto noted = originalPath(trashed);
  if (noted == original || (noted && placeNow(*noted) != original)) return;
  const auto anyPlace = trashed.parent() == folder_ ? hold() : failure(EINVAL, trashed);
  if (!anyPlace) return;
  const HeldPlace place = anyPlace->beside(trashed.name());
  if (!place.status()) return;
  // The date and what other programs have added stay.
  const auto old = readNote(*this, trashed);
  const auto oldPath = old ? valueInNote(old->text, "Path") : std::nullopt;
  std::string text = oldPath ? old->text : noteTextFor(original);
  if (oldPath) text.replace(oldPath->data() - old->text.data(), oldPath->size(), pathInNoteFor(original));
  static_cast<void>(files::writeUnsynced(noteOf(trashed.name()).c_str(), place.folder(), text));
}

std::string Trash::noteTextFor(const Path& original) const {
  return "[Trash Info]\nPath=" + pathInNoteFor(original) + "\nDeletionDate=" + noteDate(Date::now()) + "\n";
}

std::string Trash::pathInNoteFor(const Path& original) const {
  const auto root = volumeRoot(folder_.parent());
  const auto relative = root ? root->relativeName(original) : std::nullopt;
  const std::string url = (relative ? Path(std::string(*relative)) : original).fileUrl();
  return url.substr(std::string_view("file://").size());
}

void Trash::tidy() const {
  constexpr double longestMove = 24 * 60 * 60;
  const auto anyPlace = hold();
  if (!anyPlace) return;
  if (const auto items = Descriptor::openFolder(".", anyPlace->folder())) files::removeLeftovers(*items);
  const auto notes = Descriptor::openFolder("../info", anyPlace->folder());
  if (notes) files::removeLeftovers(*notes);
  const auto names = notes ? FolderNames::in(notes->get()) : std::unexpected(notes.error());
  if (!names) return;
  for (const char* each : *names) {
    std::string_view item = each;
    if (!item.ends_with(noteExtension)) continue;
    item.remove_suffix(noteExtension.size());
    const auto found = anyPlace->beside(item).status();
    if (found || found.error().code != ENOENT) continue;
    const auto note = FileStatus::ofEntry(each, notes->get());
    if (note && Date::now() - note->modified > longestMove)
      static_cast<void>(files::removeFile(each, notes->get()));
  }
}

std::optional<Path> Trash::originalPath(const Path& trashed) const {
  const auto note = readNote(*this, trashed);
  const auto path = note ? pathInNote(note->text) : std::nullopt;
  if (!path || path->isAbsolute()) return path;
  const auto root = volumeRoot(folder_.parent());
  if (!root) return std::nullopt;
  const Path place = (*root / path->bytes()).standardized();
  return root->strictlyHolds(place) ? std::optional(place) : std::nullopt;
}

bool Trash::wasMovedInAfter(Date date, const Path& trashed) const {
  const auto note = readNote(*this, trashed);
  // After a journey west, the time in an old note reads later; an edited note has a newer file.
  // A new note has both.
  return note && note->file.modified > date
         && valueInNote(note->text, "DeletionDate").value_or("") > noteDate(date);
}

std::expected<TrashMover::Moved, FileError> TrashMover::moveIn(const HeldItem& item) {
  const auto around = FileStatus::ofDescriptor(item.place().folder());
  if (!around) return std::unexpected(around.error());
  Known& known = knownAround(*around);
  if (const auto opened = known.openFor(item.path()); !opened) return std::unexpected(opened.error());
  auto moved = known.trash->moveIn(item, *known.opened, known.takenNumbers[std::string(item.path().name())]);
  if (moved) return Moved{*std::move(moved), around->owner};
  known.opened.reset();
  return std::unexpected(moved.error());
}

TrashMover::Known& TrashMover::knownAround(const FileStatus& folder) {
  const auto known =
      std::ranges::find_if(known_, [&](const Known& each) { return folder.isOnSameVolumeAs(each.around); });
  return known != known_.end() ? *known : known_.emplace_back(folder);
}

std::expected<void, FileError> TrashMover::Known::openFor(const Path& item) {
  // Somebody may have removed or replaced it meanwhile.
  const auto folder = opened ? FileStatus::of(trash->folder()) : failure(ENOENT, item);
  if (folder && folder->isSameItemAs(opened->status)) return {};
  const auto found = Trash::holding(item);
  if (!found) return std::unexpected(found.error());
  if (!trash) found->tidy();
  trash = *found;
  auto again = trash->open();
  if (!again) return std::unexpected(again.error());
  opened = *std::move(again);
  return {};
}
