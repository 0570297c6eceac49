/*
 * Opens files and folders and hands out their numbers with an owner that closes them. Openings by
 * path pass `expectAnswer` first, and its error ends them; those by name in an open folder go
 * straight to `openEntry`, which both ways share. `withoutLinks` uses neither and leaves its error
 * in `errno`.
 */
#include "foundation/Descriptor.h"

#include <fcntl.h>
#include <filesystem>
#include <linux/openat2.h>
#include <sys/syscall.h>
#include <unistd.h>

#include "foundation/SilentFolders.h"

namespace {

constexpr int folderFlags = O_RDONLY | O_DIRECTORY | O_NOFOLLOW;
// O_PATH needs no right to read the item, and together with O_NOFOLLOW it gets hold of a link
// itself.
constexpr int holdingFlags = O_PATH | O_NOFOLLOW;

}  // namespace

std::expected<Descriptor, FileError> Descriptor::open(const Path& path, int flags, mode_t mode) {
  // The check has to look at the same item that the flags will open.
  const LastLink link = flags & O_NOFOLLOW ? LastLink::itself : LastLink::followed;
  if (auto answer = expectAnswer(path, link); !answer) return std::unexpected(std::move(answer.error()));
  return openEntry(path.c_str(), AT_FDCWD, flags, mode);
}

std::expected<Descriptor, FileError> Descriptor::openEntry(const char* name, int folder, int flags,
                                                           mode_t mode) {
  int number;
  do {
    // A signal can interrupt an opening that waits, so it is tried again.
    number = openat(folder, name, flags | O_CLOEXEC, mode);
  } while (number < 0 && errno == EINTR);
  if (number < 0) return std::unexpected(FileError::last(Path(name)));
  return Descriptor(number);
}

std::expected<Descriptor, FileError> Descriptor::openFolder(const Path& path) {
  return open(path, folderFlags);
}

std::expected<Descriptor, FileError> Descriptor::openToRead(const Path& path) {
  // Without O_NONBLOCK, opening a named pipe would wait until somebody writes to it.
  return open(path, O_RDONLY | O_NONBLOCK);
}

std::expected<Descriptor, FileError> Descriptor::openFolder(const char* name, int folder) {
  return openEntry(name, folder, folderFlags);
}

std::expected<Descriptor, FileError> Descriptor::holding(const Path& path) {
  return open(path, holdingFlags);
}

std::expected<Descriptor, FileError> Descriptor::holdingEntry(const char* name, int folder) {
  return openEntry(name, folder, holdingFlags);
}

Descriptor Descriptor::withoutLinks(const Path& path, int flags) {
  // Refuses a link anywhere in the path, where O_NOFOLLOW minds only the last place.
  open_how how = {.flags = static_cast<__u64>(flags | O_CLOEXEC), .mode = 0, .resolve = RESOLVE_NO_SYMLINKS};
  return Descriptor(static_cast<int>(syscall(SYS_openat2, AT_FDCWD, path.c_str(), &how, sizeof how)));
}

std::expected<void, FileError> Descriptor::finishWriting() const {
  // Closing a duplicate brings out the errors of a close while `number_` stays open. If `dup`
  // fails, closing its -1 fails too.
  if (::close(dup(number_)) != 0) return std::unexpected(FileError::last());
  return {};
}

void Descriptor::close() {
  // After a failed close the number is free all the same: trying again could close another's file.
  if (isOpen()) ::close(release());
}

Path placeOf(int descriptor) {
  std::error_code error;
  return Path(std::filesystem::read_symlink("/proc/self/fd/" + std::to_string(descriptor), error).native());
}
