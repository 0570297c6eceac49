#include "foundation/Descriptor.h"

#include <fcntl.h>
#include <unistd.h>

namespace {

std::expected<Descriptor, FileError> openIn(int folder, const char* name, int flags, mode_t mode = 0) {
  int number;
  do {
    number = openat(folder, name, flags | O_CLOEXEC, mode);
  } while (number < 0 && errno == EINTR);
  if (number < 0) return std::unexpected(FileError::last(Path(name)));
  return Descriptor(number);
}

}  // namespace

std::expected<Descriptor, FileError> Descriptor::open(const Path& path, int flags, mode_t mode) {
  return openIn(AT_FDCWD, path.c_str(), flags, mode);
}

std::expected<Descriptor, FileError> Descriptor::holding(const Path& path) {
  return holdingEntry(path.c_str(), AT_FDCWD);
}

std::expected<Descriptor, FileError> Descriptor::holdingEntry(const char* name, int folder) {
  return openIn(folder, name, O_PATH | O_NOFOLLOW);
}

void Descriptor::close() {
  // After a failed close the number is free all the same: trying again could close another's file.
  if (isOpen()) ::close(release());
}
