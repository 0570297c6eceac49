#include "foundation/Trash.h"

#include <array>
#include <ctime>
#include <unistd.h>

#include "foundation/FileStatus.h"
#include "foundation/Files.h"
#include "foundation/HostFolders.h"
#include "foundation/Volume.h"

// The layout is the freedesktop.org Trash specification's: the items lie in "files", and beside it "info"
// holds a note for each, of the same name plus ".trashinfo". A note is made before its item moves in and
// removed after it has left, so that whatever stops us, no item of ours is without one.

namespace {

constexpr std::string_view noteExtension = ".trashinfo";
constexpr std::string_view sharedName = ".Trash";

std::string ownName() {
  return ".Trash-" + std::to_string(getuid());
}

std::unexpected<FileError> failure(int code, const Path& path) {
  return std::unexpected(FileError{code, path});
}

/// The Trash folder at the root of a volume: below the one that an administrator made for everyone, if
/// that is safe to use, else one of the user's own.
Path trashAtRoot(const Path& volume) {
  const Path shared = volume / sharedName;
  const Path inShared = shared / std::to_string(getuid());
  const auto status = FileStatus::of(shared);
  // Without the sticky bit everyone could rename everyone's.
  const bool isSafe = status && status->isFolder() && (status->permissions & 01000);
  if (isSafe && (folderExists(inShared) || access(shared.c_str(), W_OK | X_OK) == 0)) return inShared;
  return volume / ownName();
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

size_t longestNameIn(const Path& folder) {
  const long longest = pathconf(folder.c_str(), _PC_NAME_MAX);
  return longest > 0 ? static_cast<size_t>(longest) : 255;
}

std::string noteFor(const Path& place) {
  const time_t now = time(nullptr);
  tm local;
  tzset();
  localtime_r(&now, &local);
  std::array<char, 32> date;
  const size_t length = strftime(date.data(), date.size(), "%Y-%m-%dT%H:%M:%S", &local);
  const std::string url = place.fileUrl();
  return "[Trash Info]\nPath=" + url.substr(std::string_view("file://").size()) +
         "\nDeletionDate=" + std::string(date.data(), length) + "\n";
}

/// The path in a note, decoded.
std::optional<Path> pathInNote(std::string_view note) {
  constexpr std::string_view key = "\nPath=";
  const size_t start = note.find(key);
  if (start == std::string_view::npos) return std::nullopt;
  note.remove_prefix(start + key.size());
  note = note.substr(0, note.find('\n'));
  const bool isRelative = !note.starts_with('/');
  std::string url = isRelative ? "file:///" : "file://";
  for (const char character : note) {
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

std::expected<void, FileError> makeOwnFolder(const Path& folder) {
  if (auto made = files::makeFolder(folder); !made) return made;
  const auto status = FileStatus::of(folder);
  if (!status) return std::unexpected(status.error());
  if (!status->isFolder()) return failure(ENOTDIR, folder);
  if (status->owner != getuid()) return failure(EPERM, folder);
  return {};
}

}  // namespace

Trash Trash::ofHome() {
  return Trash(files::resolvingLinks(HostFolders().desktopData() / "Trash") / "files");
}

std::expected<Trash, FileError> Trash::holding(const Path& place) {
  const auto volume = Volume::holding(place);
  if (!volume) return std::unexpected(volume.error());
  const Trash home = ofHome();
  Path existing = home.folder();
  while (!itemExists(existing)) existing = existing.parent();
  if (Volume::holding(existing) == volume) return home;
  return Trash(trashAtRoot(volume->mountPoint) / "files");
}

std::expected<void, FileError> Trash::ensure() const {
  const Path trash = folder_.parent();
  auto made = volumeRoot(trash) ? makeOwnFolder(trash) : files::makeFolders(trash);
  if (made) made = makeOwnFolder(folder_);
  if (made) made = makeOwnFolder(trash / "info");
  return made;
}

std::expected<Path, FileError> Trash::moveIn(const Path& item) const {
  const auto folder = files::realPath(item.parent());
  if (!folder) return std::unexpected(folder.error());
  const Path from = *folder / item.name();
  if (from != from.standardized()) return failure(EINVAL, item);  // "/", "." or ".."
  if (const auto status = FileStatus::of(from); !status) return std::unexpected(status.error());
  if (auto made = ensure(); !made) return std::unexpected(made.error());

  const auto root = volumeRoot(folder_.parent());
  const auto relative = root ? root->relativeName(from) : std::nullopt;
  const std::string note = noteFor(relative ? Path(std::string(*relative)) : from);
  const size_t longestName = longestNameIn(folder_);
  for (int number = 1;; ++number) {
    const Path to = folder_ / numberedName(from, number, longestName);
    // Another program's item without a note keeps its name, and must not get ours.
    if (FileStatus::of(to)) continue;
    const Path toNote = noteOf(to);
    if (auto written = files::writeNew(toNote, note); !written) {
      if (written.error().code == EEXIST) continue;
      unlink(toNote.c_str());
      return std::unexpected(written.error());
    }
    auto moved = files::move(from, to);
    if (moved) return to;
    unlink(toNote.c_str());
    if (moved.error().code != EEXIST) return std::unexpected(moved.error());
  }
}

std::expected<void, FileError> Trash::moveBack(const Path& trashed, const Path& destination) const {
  if (trashed.parent() != folder_) return failure(EINVAL, trashed);
  if (auto moved = files::move(trashed, destination); !moved) return moved;
  unlink(noteOf(trashed).c_str());
  return {};
}

void Trash::forget(const Path& trashed) const {
  if (trashed.parent() != folder_) return;
  const auto status = FileStatus::of(trashed);
  if (!status && status.error().code == ENOENT) unlink(noteOf(trashed).c_str());
}

std::optional<Path> Trash::originalPath(const Path& trashed) const {
  if (trashed.parent() != folder_) return std::nullopt;
  const auto note = files::read(noteOf(trashed), 64 * 1024);
  const auto path = note ? pathInNote(*note) : std::nullopt;
  if (!path || path->isAbsolute()) return path;
  const auto root = volumeRoot(folder_.parent());
  if (!root) return std::nullopt;
  const Path place = (*root / path->bytes()).standardized();
  return root->strictlyHolds(place) ? std::optional(place) : std::nullopt;
}

Path Trash::noteOf(const Path& trashed) const {
  return folder_.parent() / "info" / (std::string(trashed.name()) + std::string(noteExtension));
}
