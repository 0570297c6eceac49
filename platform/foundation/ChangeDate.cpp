#include "foundation/ChangeDate.h"

#include <sys/stat.h>

std::expected<Date, FileError> lastChange(const Path& path) {
  struct stat status;
  if (lstat(path.c_str(), &status) != 0) return std::unexpected(FileError::last(path));
  return Date::fromTimespec(status.st_ctim);
}
