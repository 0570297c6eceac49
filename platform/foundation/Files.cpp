#include "foundation/Files.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <memory>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>

#include "foundation/FileStatus.h"
#include "foundation/MoveBetweenVolumes.h"
#include "foundation/Uuid.h"

namespace files {
namespace {

std::unexpected<FileError> failure(int code, const Path& path) {
  return std::unexpected(FileError{code, path});
}

std::unexpected<FileError> lastFailure(const Path& path) {
  return failure(errno, path);
}

std::unexpected<ReadError> unreadable(ReadError::Kind kind, FileError cause) {
  return std::unexpected(ReadError{kind, std::move(cause)});
}

std::expected<void, FileError> writeAll(const Descriptor& file, std::string_view content, const Path& path) {
  while (!content.empty()) {
    const ssize_t written = ::write(file.get(), content.data(), content.size());
    if (written < 0 && errno == EINTR) continue;
    if (written < 0) return lastFailure(path);
    if (written == 0) return failure(EIO, path);
    content.remove_prefix(static_cast<size_t>(written));
  }
  return {};
}

std::expected<void, FileError> sync(const Descriptor& opened, const Path& path) {
  // Some file systems cannot sync a folder, and say EINVAL.
  if (fsync(opened.get()) != 0 && errno != EINVAL) return lastFailure(path);
  return {};
}

/// Only a regular file may be replaced.
std::expected<void, FileError> checkReplaceable(const Path& path) {
  const auto status = FileStatus::of(path);
  if (!status && status.error().code != ENOENT) return std::unexpected(status.error());
  if (!status || status->isFile()) return {};
  if (status->isLink()) return failure(ELOOP, path);
  return failure(status->isFolder() ? EISDIR : EEXIST, path);
}

/// Makes a file that is on the disk when this returns.
std::expected<void, FileError> writeSynced(const Path& path, std::string_view content, mode_t permissions) {
  const auto file = Descriptor::open(path, O_WRONLY | O_CREAT | O_EXCL, permissions);
  if (!file) return std::unexpected(file.error());
  // Gives back what the umask took. Where a file system has no permissions there is nothing to give.
  if (fchmod(file->get(), permissions) != 0 && errno != EPERM) return lastFailure(path);
  if (auto written = writeAll(*file, content, path); !written) return written;
  return sync(*file, path);
}

/// The road for file systems that don't know RENAME_NOREPLACE: a folder can take the place of nothing
/// but an empty folder, and a hard link never replaces anything.
std::expected<void, FileError> moveByReserving(const Path& from, const Path& to) {
  const auto status = FileStatus::of(from);
  if (!status) return std::unexpected(status.error());
  if (status->isFolder()) {
    if (mkdir(to.c_str(), 0700) != 0) return lastFailure(to);
    if (rename(from.c_str(), to.c_str()) == 0) return {};
    const auto error = lastFailure(from);
    rmdir(to.c_str());
    return error;
  }
  if (link(from.c_str(), to.c_str()) != 0) return lastFailure(to);
  if (unlink(from.c_str()) == 0) return {};
  const auto error = lastFailure(from);
  unlink(to.c_str());
  return error;
}

}  // namespace

std::expected<Descriptor, ReadError> openToRead(const Path& path) {
  using enum ReadError::Kind;
  // Opening a device can already do something, so look first.
  const auto found = FileStatus::of(path);
  if (!found) return unreadable(found.error().code == ENOENT ? missing : failed, found.error());
  if (!found->isFile()) return unreadable(notRegularFile, {EINVAL, path});

  auto file = Descriptor::open(path, O_RDONLY | O_NOFOLLOW | O_NONBLOCK);
  if (!file) return unreadable(file.error().code == ELOOP ? notRegularFile : failed, file.error());
  const auto opened = FileStatus::ofDescriptor(file->get());
  if (!opened) return unreadable(failed, {opened.error().code, path});
  if (!opened->isFile()) return unreadable(notRegularFile, {EINVAL, path});
  return *std::move(file);
}

std::expected<std::string, ReadError> readToEnd(const Descriptor& file, std::uint64_t maximumSize) {
  const auto status = FileStatus::ofDescriptor(file.get());
  const std::uint64_t size = status ? static_cast<std::uint64_t>(status->size) : 0;
  std::string content;
  // One byte more than expected: room to notice that the file has grown.
  size_t step = std::max<size_t>(std::min(size, maximumSize) + 1, 4096);
  while (true) {
    const size_t filled = content.size();
    content.resize(filled + step);
    const ssize_t count = ::read(file.get(), content.data() + filled, step);
    const int error = errno;
    content.resize(filled + static_cast<size_t>(std::max<ssize_t>(count, 0)));
    if (count == 0) return content;
    if (count < 0 && error != EINTR) return unreadable(ReadError::Kind::failed, {error});
    if (content.size() > maximumSize) return unreadable(ReadError::Kind::tooLarge, {EFBIG});
    step = std::max<size_t>(64 * 1024, content.size() / 2);
  }
}

std::expected<std::string, ReadError> read(const Path& path, std::uint64_t maximumSize) {
  const auto file = openToRead(path);
  if (!file) return std::unexpected(file.error());
  auto content = readToEnd(*file, maximumSize);
  if (!content) content.error().cause.path = path;
  return content;
}

std::expected<void, FileError> write(const Path& path, std::string_view content, mode_t permissions) {
  if (auto free = checkReplaceable(path); !free) return free;
  const Path draft = temporaryBeside(path);
  const Path folder = draft.parent();
  // Opened first: once the file is replaced, nothing but the disk itself should go wrong.
  const auto openFolder = Descriptor::open(folder, O_RDONLY | O_DIRECTORY);
  if (!openFolder) return std::unexpected(openFolder.error());

  auto written = writeSynced(draft, content, permissions);
  if (written && rename(draft.c_str(), path.c_str()) != 0) written = lastFailure(path);
  if (!written) {
    unlink(draft.c_str());
    return written;
  }
  return sync(*openFolder, folder);
}

std::expected<void, FileError> writeNew(const Path& path, std::string_view content) {
  return writeSynced(path, content, ownerOnly);
}

std::expected<void, FileError> makeFolder(const Path& path) {
  if (folderExists(path) || mkdir(path.c_str(), 0700) == 0) return {};
  const auto error = lastFailure(path);
  // Another process may have made it in between.
  if (folderExists(path)) return {};
  return error;
}

std::expected<void, FileError> makeFolders(const Path& path) {
  auto made = makeFolder(path);
  if (made || made.error().code != ENOENT || path.parent().isEmpty()) return made;
  if (auto above = makeFolders(path.parent()); !above) return above;
  return makeFolder(path);
}

std::expected<void, FileError> move(const Path& from, const Path& to) {
  if (renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE) == 0) return {};
  if (errno == EXDEV) return moveBetweenVolumes(from, to);
  // EINVAL also stands for a folder that should move into itself.
  if ((errno == EINVAL || errno == ENOSYS) && !from.strictlyHolds(to)) return moveByReserving(from, to);
  return lastFailure(errno == EEXIST ? to : from);
}

Path temporaryBeside(const Path& path) {
  const Path folder = path.parent();
  return (folder.isEmpty() ? Path(".") : folder) / (".pebblo-" + Uuid::random().text());
}

std::expected<Path, FileError> realPath(const Path& path) {
  const std::unique_ptr<char, decltype(&std::free)> real(realpath(path.c_str(), nullptr), &std::free);
  if (!real) return lastFailure(path);
  return Path(real.get());
}

Path resolvingLinks(const Path& path) {
  if (auto real = realPath(path)) return *real;
  const Path parent = path.parent();
  if (parent.isEmpty() || parent == path) return path.standardized();
  return (resolvingLinks(parent) / path.name()).standardized();
}

std::optional<std::string> extendedAttribute(const Path& path, std::string_view name) {
  std::string value(64 * 1024, '\0');
  const ssize_t size =
      getxattr(path.c_str(), ("user." + std::string(name)).c_str(), value.data(), value.size());
  if (size <= 0) return std::nullopt;
  value.resize(static_cast<size_t>(size));
  return value;
}

}  // namespace files
