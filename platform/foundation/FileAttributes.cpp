/*
 * Works on open descriptors, so that renaming an item meanwhile changes nothing;
 * `copyExtendedAttributes` passes over the errors that `isOnlyUnsupported` accepts and stops at
 * others from writing.
 */
#include "foundation/FileAttributes.h"

#include <algorithm>
#include <climits>
#include <cstring>
#include <string>
#include <sys/stat.h>
#include <sys/xattr.h>

namespace files {

bool isOnlyUnsupported(int error) {
  return error == EOPNOTSUPP || error == ENOSYS || error == EPERM || error == EINVAL;
}

std::expected<void, FileError> makeWritable(const Descriptor& folder) {
  struct stat status;
  // Keeps the other permission bits: 0550 becomes 0750.
  if (fstat(folder.get(), &status) != 0 || fchmod(folder.get(), (status.st_mode & 07777) | S_IRWXU) != 0)
    return std::unexpected(FileError::last());
  return {};
}

std::expected<void, FileError> copyExtendedAttributes(const Descriptor& from, const Descriptor& to) {
  // Asks only for the size. No attributes and a failure both leave nothing to copy.
  const ssize_t size = flistxattr(from.get(), nullptr, 0);
  if (size <= 0) return {};
  std::string names(static_cast<size_t>(size), '\0');
  names.resize(static_cast<size_t>(std::max<ssize_t>(flistxattr(from.get(), names.data(), names.size()), 0)));
  std::string value(XATTR_SIZE_MAX, '\0');
  // The names lie one behind another, each with its zero byte; the string's own zero byte then
  // reads as an empty name and ends the loop.
  for (const char* name = names.c_str(); *name; name += std::strlen(name) + 1) {
    const ssize_t length = fgetxattr(from.get(), name, value.data(), value.size());
    if (length < 0) continue;
    if (fsetxattr(to.get(), name, value.data(), static_cast<size_t>(length), 0) != 0
        && !isOnlyUnsupported(errno))
      return std::unexpected(FileError::last());
  }
  return {};
}

}  // namespace files
