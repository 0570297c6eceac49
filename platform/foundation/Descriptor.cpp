#include "foundation/Descriptor.h"

#include <fcntl.h>
#include <unistd.h>

std::expected<Descriptor, FileError> Descriptor::open(const Path& path, int flags, mode_t mode) {
  int number;
  do {
    number = ::open(path.c_str(), flags | O_CLOEXEC, mode);
  } while (number < 0 && errno == EINTR);
  if (number < 0) return std::unexpected(FileError::last(path));
  return Descriptor(number);
}

void Descriptor::close() {
  // After a failed close the number is free all the same: trying again could close another's file.
  if (isOpen()) ::close(release());
}
