#include "foundation/Trash.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <ctime>
#include <fcntl.h>
#include <unistd.h>

#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/FolderNames.h"
#include "foundation/HeldItem.h"
#include "foundation/HostFolders.h"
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
  const bool isSafe = status && status->isFolder() && (status->permissions & 01000);
  if (isSafe && (folderExists(inShared) || isWritableFolder(shared))) return inShared;
  return own;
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

std::string noteFor(const Path& place) {
  const std::string url = place.fileUrl();
  return "[Trash Info]\nPath=" + url.substr(std::string_view("file://").size())
         + "\nDeletionDate=" + noteDate(Date::now()) + "\n";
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

/// The same place, reached without links; what lies there may be one.
std::expected<Path, FileError> withoutLinks(const Path& place) {
  const auto folder = files::realPath(place.parent());
  if (!folder) return std::unexpected(folder.error());
  Path real = *folder / place.name();
  if (real != real.standardized()) return failure(EINVAL, place);  // "/", "." or "..".
  return real;
}

/// Fails unless the folder is there and belongs to the user.
std::expected<void, FileError> verifyOwnFolder(const Path& folder) {
  const auto status = FileStatus::of(folder);
  if (!status) return std::unexpected(status.error());
  if (!status->isFolder()) return failure(ENOTDIR, folder);
  if (status->owner != getuid()) return failure(EPERM, folder);
  return {};
}

std::expected<void, FileError> makeOwnFolder(const Path& folder) {
  auto verified = verifyOwnFolder(folder);
  if (verified || verified.error().code != ENOENT) return verified;
  if (auto made = files::makeFolder(folder); !made) return made;
  return verifyOwnFolder(folder);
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

std::optional<Trash> Trash::containing(const Path& trashed) {
  const auto place = withoutLinks(trashed);
  if (!place || place->bytes().contains('\0')) return std::nullopt;
  const Path folder = place->parent();
  if (folder == ofHome().folder()) return Trash(folder);
  const auto volume = Volume::holding(folder);
  if (!volume) return std::nullopt;
  for (const Path& trash : trashesAtRoot(volume->mountPoint))
    if (folder == trash / "files") return Trash(folder);
  return std::nullopt;
}

bool Trash::isPossible() const {
  Path existing = folder_;
  while (!itemExists(existing)) existing = existing.parent();
  return isWritableFolder(existing);
}

std::expected<void, FileError> Trash::ensure() const {
  const Path trash = folder_.parent();
  auto made = volumeRoot(trash) ? makeOwnFolder(trash) : files::makeFolders(trash);
  if (made) made = makeOwnFolder(folder_);
  if (made) made = makeOwnFolder(trash / "info");
  return made;
}

std::expected<Path, FileError> Trash::moveIn(const Path& item) const {
  const auto place = withoutLinks(item);
  if (!place) return std::unexpected(place.error());
  const auto held = HeldItem::at(*place);
  if (!held) return std::unexpected(held.error());
  const auto opened = open();
  if (!opened) return std::unexpected(opened.error());
  int taken = 0;
  return moveIn(*held, *opened, taken);
}

std::expected<Trash::Opened, FileError> Trash::open() const {
  if (auto made = ensure(); !made) return std::unexpected(made.error());
  auto place = HeldPlace::at(folder_ / "any");
  if (!place) return std::unexpected(place.error());
  const auto status = FileStatus::ofDescriptor(place->folder());
  if (!status) return std::unexpected(status.error());
  const long longestName = fpathconf(place->folder(), _PC_NAME_MAX);
  return Opened{*std::move(place), *status, longestName > 0 ? static_cast<size_t>(longestName) : 255};
}

std::expected<Path, FileError> Trash::moveIn(const HeldItem& item, const Opened& opened, int& taken) const {
  const std::string note = noteTextFor(item.path());
  FreeNames names(item.path(), opened.anyPlace, opened.longestName, taken);
  for (;;) {
    const HeldPlace to = names.next();
    const Path toNote = noteOf(to.path());
    if (auto written = files::writeNew(toNote, note); !written) {
      if (written.error().code == EEXIST) continue;
      unlink(toNote.c_str());
      return std::unexpected(written.error());
    }
    auto moved = files::move(item, to);
    if (moved) return to.path();
    if (moved.error().code == EEXIST) {
      unlink(toNote.c_str());
      continue;
    }
    forget(to.path());
    return std::unexpected(moved.error());
  }
}

std::expected<void, FileError> Trash::moveBack(const Path& trashed, const Path& destination) const {
  const auto item = HeldItem::at(trashed);
  if (!item) return std::unexpected(item.error());
  const auto path = withoutLinks(destination);
  if (!path) return std::unexpected(path.error());
  const auto place = HeldPlace::at(*path);
  if (!place) return std::unexpected(place.error());
  const auto moved = moveOut(*item, *place);
  if (moved) forget(item->path());
  return moved;
}

std::expected<void, FileError> Trash::moveOut(const HeldItem& trashed, const HeldPlace& destination) const {
  if (trashed.path().parent() != folder_) return failure(EINVAL, trashed.path());
  return files::move(trashed, destination);
}

void Trash::forget(const Path& trashed) const {
  if (trashed.parent() != folder_) return;
  const auto status = FileStatus::of(trashed);
  if (!status && status.error().code == ENOENT) unlink(noteOf(trashed).c_str());
}

void Trash::mendNote(const Path& trashed, const Path& original) const {
  if (trashed.parent() == folder_ && itemExists(trashed) && !originalPath(trashed))
    static_cast<void>(files::write(noteOf(trashed), noteTextFor(original)));
}

std::string Trash::noteTextFor(const Path& original) const {
  const auto root = volumeRoot(folder_.parent());
  const auto relative = root ? root->relativeName(original) : std::nullopt;
  return noteFor(relative ? Path(std::string(*relative)) : original);
}

void Trash::tidy() const {
  constexpr double longestMove = 24 * 60 * 60;
  files::removeLeftovers(folder_);
  const auto notes = Descriptor::openFolder(folder_.parent() / "info");
  const auto names = notes ? FolderNames::in(notes->get()) : std::unexpected(notes.error());
  if (!names) return;
  for (const char* each : *names) {
    std::string_view item = each;
    if (!item.ends_with(noteExtension)) continue;
    item.remove_suffix(noteExtension.size());
    const auto found = FileStatus::of(folder_ / item);
    if (found || found.error().code != ENOENT) continue;
    const auto note = FileStatus::ofEntry(each, notes->get());
    if (note && Date::now() - note->modified > longestMove)
      static_cast<void>(files::removeFile(each, notes->get()));
  }
}

std::optional<Path> Trash::originalPath(const Path& trashed) const {
  if (trashed.parent() != folder_) return std::nullopt;
  const auto note = files::read(noteOf(trashed), longestNote);
  const auto path = note ? pathInNote(*note) : std::nullopt;
  if (!path || path->isAbsolute()) return path;
  const auto root = volumeRoot(folder_.parent());
  if (!root) return std::nullopt;
  const Path place = (*root / path->bytes()).standardized();
  return root->strictlyHolds(place) ? std::optional(place) : std::nullopt;
}

bool Trash::wasMovedInAfter(Date date, const Path& trashed) const {
  const auto file = FileStatus::of(noteOf(trashed));
  const auto note = files::read(noteOf(trashed), longestNote);
  if (!file || !note) return false;
  // After a journey west, the time in an old note reads later; an edited note has a newer file.
  // A new note has both.
  return file->modified > date && valueInNote(*note, "DeletionDate").value_or("") > noteDate(date);
}

Path Trash::noteOf(const Path& trashed) const {
  return folder_.parent() / "info" / (std::string(trashed.name()) + std::string(noteExtension));
}

std::expected<Path, FileError> TrashMover::moveIn(const HeldItem& item) {
  const auto known = trashFor(item);
  if (!known) return std::unexpected(known.error());
  auto& [around, trash, opened, takenNumbers] = **known;
  // Somebody may have removed or replaced it meanwhile.
  const auto folder = FileStatus::of(trash.folder());
  if (!opened || !folder || !folder->isSameItemAs(opened->status)) {
    auto again = trash.open();
    if (!again) return std::unexpected(again.error());
    opened = *std::move(again);
  }
  auto moved = trash.moveIn(item, *opened, takenNumbers[std::string(item.path().name())]);
  if (!moved) opened.reset();
  return moved;
}

std::expected<TrashMover::Known*, FileError> TrashMover::trashFor(const HeldItem& item) {
  const auto around = FileStatus::ofDescriptor(item.place().folder());
  if (!around) return std::unexpected(around.error());
  const auto known =
      std::ranges::find_if(known_, [&](const Known& each) { return around->isOnSameVolumeAs(each.around); });
  if (known != known_.end()) return &*known;
  const auto trash = Trash::holding(item.path());
  if (!trash) return std::unexpected(trash.error());
  trash->tidy();
  return &known_.emplace_back(*around, *trash);
}
