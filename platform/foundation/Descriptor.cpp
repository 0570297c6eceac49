#include "foundation/Descriptor.h"

#include <fcntl.h>
#include <unistd.h>

std::expected<Descriptor, FileError> Descriptor::open(const Path& path, int flags, mode_t mode) {
  return openEntry(path.c_str(), AT_FDCWD, flags, mode);
}

std::expected<Descriptor, FileError> Descriptor::openEntry(const char* name, int folder, int flags,
                                                           mode_t mode) {
  int number;
  do {
    number = openat(folder, name, flags | O_CLOEXEC, mode);
  } while (number < 0 && errno == EINTR);
  if (number < 0) return std::unexpected(FileError::last(Path(name)));
  return Descriptor(number);
}

std::expected<Descriptor, FileError> Descriptor::openFolder(const Path& path) {
  return openFolder(path.c_str(), AT_FDCWD);
}

std::expected<Descriptor, FileError> Descriptor::openToRead(const Path& path) {
  return open(path, O_RDONLY | O_NONBLOCK);
}

std::expected<Descriptor, FileError> Descriptor::openFolder(const char* name, int folder) {
  return openEntry(name, folder, O_RDONLY | O_DIRECTORY | O_NOFOLLOW);
}

std::expected<Descriptor, FileError> Descriptor::holding(const Path& path) {
  return holdingEntry(path.c_str(), AT_FDCWD);
}

std::expected<Descriptor, FileError> Descriptor::holdingEntry(const char* name, int folder) {
  return openEntry(name, folder, O_PATH | O_NOFOLLOW);
}

void Descriptor::close() {
  // After a failed close the number is free all the same: trying again could close another's file.
  if (isOpen()) ::close(release());
}
