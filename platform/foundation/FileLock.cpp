#include "foundation/FileLock.h"

#include <chrono>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <thread>

#include "foundation/FileStatus.h"

namespace {

/// The lock file, made when missing. A pipe or a device in its place is left alone.
std::expected<Descriptor, FileError> openLockFile(const Path& path) {
  if (const auto found = FileStatus::of(path); found && !found->isFile())
    return std::unexpected(FileError{found->isLink() ? ELOOP : EINVAL, path});
  auto file = Descriptor::open(path, O_RDWR | O_CREAT | O_NOFOLLOW | O_NONBLOCK, 0600);
  if (!file) return file;
  const auto opened = FileStatus::ofDescriptor(file->get());
  if (!opened || !opened->isFile()) return std::unexpected(FileError{EINVAL, path});
  return file;
}

}  // namespace

std::expected<FileLock, FileError> FileLock::take(const Path& file, double seconds) {
  using Clock = std::chrono::steady_clock;
  const auto start = Clock::now();
  auto opened = openLockFile(file);
  if (!opened) return std::unexpected(opened.error());
  while (flock(opened->get(), LOCK_EX | LOCK_NB) != 0) {
    if (errno != EWOULDBLOCK && errno != EINTR) return std::unexpected(FileError::last(file));
    // Written so that a wait that is no number counts as none.
    const std::chrono::duration<double> waited = Clock::now() - start;
    if (!(waited.count() < seconds)) return std::unexpected(FileError{EWOULDBLOCK, file});
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  // On a network disk, names lead to the files of some seconds ago for as long as nobody asks about their
  // folder.
  struct statx folder;
  statx(AT_FDCWD, file.parent().c_str(), AT_STATX_FORCE_SYNC, STATX_BASIC_STATS, &folder);
  return FileLock(*std::move(opened));
}

std::expected<FileLock, FileError> FileLock::takeFolder(const Path& folder) {
  auto opened = Descriptor::open(folder, O_RDONLY | O_DIRECTORY);
  if (!opened) return std::unexpected(opened.error());
  while (flock(opened->get(), LOCK_EX) != 0)
    if (errno != EINTR) return std::unexpected(FileError::last(folder));
  return FileLock(*std::move(opened));
}
