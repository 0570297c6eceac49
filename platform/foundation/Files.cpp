#include "foundation/Files.h"

#include <algorithm>
#include <cstdlib>
#include <fcntl.h>
#include <memory>
#include <random>
#include <sys/stat.h>
#include <sys/statvfs.h>
#include <sys/uio.h>
#include <sys/xattr.h>
#include <unistd.h>

#include "foundation/FileAttributes.h"
#include "foundation/FileStatus.h"
#include "foundation/Leftovers.h"
#include "foundation/SilentFolders.h"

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

/// Makes a new file, which is closed with the answer.
std::expected<Descriptor, FileError> make(const Path& path, std::string_view content, mode_t permissions,
                                          int folder = AT_FDCWD) {
  auto file = Descriptor::openEntry(path.c_str(), folder, O_WRONLY | O_CREAT | O_EXCL, permissions);
  if (!file) return file;
  // Gives back what the umask took. Where a file system has no permissions there is nothing to give.
  if (fchmod(file->get(), permissions) != 0 && !isOnlyUnsupported(errno)) return lastFailure(path);
  if (auto written = writeAll(*file, content, path); !written) return std::unexpected(written.error());
  if (auto taken = file->finishWriting(); !taken) return failure(taken.error().code, path);
  return file;
}

/// Makes a file that is on the disk when this returns.
std::expected<void, FileError> writeSynced(const Path& path, std::string_view content, mode_t permissions) {
  const auto file = make(path, content, permissions);
  if (!file) return std::unexpected(file.error());
  return sync(*file, path);
}

/// Makes a file for its owner alone that is on its way to the disk when this returns. Left to itself, the
/// system keeps the content in memory for half a minute, while it may already have put on the disk what was
/// done after it.
std::expected<void, FileError> writeStarted(const Path& path, std::string_view content,
                                            int folder = AT_FDCWD) {
  const auto file = make(path, content, ownerOnly, folder);
  if (!file) return std::unexpected(file.error());
  sync_file_range(file->get(), 0, 0, SYNC_FILE_RANGE_WRITE);
  return {};
}

/// Takes that much room on the disk for an empty file.
std::expected<void, FileError> reserve(const Descriptor& file, std::int64_t bytes) {
  if (fallocate(file.get(), 0, 0, bytes) == 0) return {};
  if (errno != EOPNOTSUPP) return lastFailure({});
  // Such disks have to be written to, and a server may say only in the end that it was too much.
  if (const int error = posix_fallocate(file.get(), 0, bytes)) return failure(error, {});
  return sync(file, {});
}

/// The draft takes the place of `path`, or goes.
std::expected<void, FileError> replace(const Path& draft, const Path& path,
                                       std::expected<void, FileError> written, int folder = AT_FDCWD) {
  if (written && renameat(folder, draft.c_str(), folder, path.c_str()) != 0) written = lastFailure(path);
  if (!written) unlinkat(folder, draft.c_str(), 0);
  return written;
}

/// The same, and the drafts of killed programs go as well.
std::expected<void, FileError> finish(const Path& draft, const Path& path,
                                      std::expected<void, FileError> written) {
  written = replace(draft, path, std::move(written));
  if (written) removeLeftovers(draft.parent());
  return written;
}

std::expected<void, FileError> removeEntry(const char* name, int folder, int flags) {
  while (unlinkat(folder, name, flags) != 0)
    if (errno != EINTR) return lastFailure(Path(name));
  return {};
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

std::expected<Descriptor, FileError> openUnchanged(const Path& path, const FileStatus& seen) {
  constexpr int flags = O_RDONLY | O_NOFOLLOW | O_NONBLOCK;
  auto file = Descriptor::open(path, flags | O_NOATIME);
  // Only a file's owner may keep its date.
  if (!file && file.error().code == EPERM) file = Descriptor::open(path, flags);
  if (!file) return failure(file.error().code == ELOOP ? ESTALE : file.error().code, path);
  const auto now = FileStatus::ofDescriptor(file->get());
  if (!now) return failure(now.error().code, path);
  if (!now->isFile() || !now->isUnchangedSince(seen)) return failure(ESTALE, path);
  return file;
}

std::expected<size_t, FileError> readAt(const Descriptor& file, std::uint64_t offset, std::span<char> bytes) {
  size_t filled = 0;
  while (filled < bytes.size()) {
    const ssize_t count =
        pread(file.get(), bytes.data() + filled, bytes.size() - filled, static_cast<off_t>(offset + filled));
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) return std::unexpected(FileError::last());
    if (count == 0) break;
    filled += static_cast<size_t>(count);
  }
  return filled;
}

std::expected<std::string, FileError> readPart(const Path& path, const FileStatus& seen, std::uint64_t offset,
                                               size_t length) {
  const auto file = openUnchanged(path, seen);
  if (!file) return std::unexpected(file.error());
  std::string bytes(length, '\0');
  const auto count = readAt(*file, offset, bytes);
  if (!count) return std::unexpected(count.error());
  bytes.resize(*count);
  return bytes;
}

bool isInMemory(const Descriptor& file, std::uint64_t offset) {
  char byte;
  const iovec place = {&byte, 1};
  return preadv2(file.get(), &place, 1, static_cast<off_t>(offset), RWF_NOWAIT) == 1;
}

std::expected<std::string, ReadError> readToEnd(const Descriptor& file, std::uint64_t maximumSize) {
  const auto status = FileStatus::ofDescriptor(file.get());
  const std::uint64_t size = status ? static_cast<std::uint64_t>(status->size) : 0;
  if (size > maximumSize) return unreadable(ReadError::Kind::tooLarge, {EFBIG});
  // One byte more than expected, so that the end shows without asking for more room.
  std::string content(std::max<size_t>(size + 1, 4096), '\0');
  for (size_t filled = 0;;) {
    if (filled == content.size()) content.resize(2 * filled);
    const ssize_t count = ::read(file.get(), content.data() + filled, content.size() - filled);
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) return unreadable(ReadError::Kind::failed, FileError::last());
    filled += static_cast<size_t>(count);
    if (filled > maximumSize) return unreadable(ReadError::Kind::tooLarge, {EFBIG});
    if (count > 0) continue;
    content.resize(filled);
    return content;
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
  const Path draft = draftBeside(path);
  const Path folder = draft.parent();
  // Opened first: once the file is replaced, nothing but the disk itself should go wrong.
  const auto openFolder = Descriptor::open(folder, O_RDONLY | O_DIRECTORY);
  if (!openFolder) return std::unexpected(openFolder.error());

  auto written = finish(draft, path, writeSynced(draft, content, permissions));
  return written ? sync(*openFolder, folder) : written;
}

bool hasRoom(const Path& folder, std::int64_t bytes) {
  constexpr std::int64_t smallFile = 4096;
  const auto opened = Descriptor::openFolder(folder);
  struct statvfs disk;
  if (opened && fstatvfs(opened->get(), &disk) == 0) {
    const bool countsFiles = disk.f_files > 0;
    if (std::cmp_less(disk.f_bavail * disk.f_frsize, bytes)) return false;
    if (countsFiles && std::cmp_less(disk.f_favail, bytes / smallFile)) return false;
  }
  // That says nothing of a limit for this user.
  const Path draft = draftBeside(folder / "room");
  const auto file = make(draft, "", ownerOnly);
  if (!file) return !file.error().isOfFullDisk();
  unlink(draft.c_str());  // First: whoever is killed here must leave no room taken.
  const auto reserved = reserve(*file, bytes);
  return reserved || !reserved.error().isOfFullDisk();
}

std::string incompressible(std::int64_t size) {
  std::mt19937 numbers;
  std::string bytes(static_cast<size_t>(size), '\0');
  std::ranges::generate(bytes, [&] { return static_cast<char>(numbers()); });
  return bytes;
}

std::expected<void, FileError> writeUnsynced(const Path& path, std::string_view content) {
  if (auto free = checkReplaceable(path); !free) return free;
  const Path draft = draftBeside(path);
  return finish(draft, path, writeStarted(draft, content));
}

std::expected<void, FileError> writeUnsynced(const char* name, int folder, std::string_view content) {
  const Path draft = draftBeside(Path(name));
  return replace(draft, Path(name), writeStarted(draft, content, folder), folder);
}

std::expected<void, FileError> writeSettingAside(const Path& path, std::string_view content,
                                                 const Path& aside) {
  // A file with two names never leaves its place before the new one takes it. What can't have two, such as
  // a folder, is moved.
  const auto status = FileStatus::of(path);
  const bool hasTwoNames = status && status->isFile() && link(path.c_str(), aside.c_str()) == 0;
  if (!hasTwoNames)
    if (auto moved = move(path, aside); !moved) return moved;

  auto written = write(path, content);
  // While both names still lead to the old file, renaming does nothing, and one name is too many.
  if (!written && rename(aside.c_str(), path.c_str()) == 0) unlink(aside.c_str());
  return written;
}

std::expected<void, FileError> writeNew(const Path& path, std::string_view content) {
  if (auto answer = expectAnswer(path, LastLink::itself); !answer) return answer;
  return writeStarted(path, content);
}

std::expected<void, FileError> writeNew(const char* name, int folder, std::string_view content) {
  return writeStarted(Path(name), content, folder);
}

std::expected<void, FileError> makeFolder(const Path& path) {
  if (auto answer = expectAnswer(path, LastLink::followed); !answer) return answer;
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

std::expected<void, FileError> removeFile(const char* name, int folder) {
  return removeEntry(name, folder, 0);
}

std::expected<void, FileError> removeEmptyFolder(const char* name, int folder) {
  return removeEntry(name, folder, AT_REMOVEDIR);
}

std::expected<Path, FileError> realPath(const Path& path) {
  if (auto answer = expectAnswer(path, LastLink::followed); !answer)
    return std::unexpected(std::move(answer.error()));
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
  if (!expectAnswer(path, LastLink::followed)) return std::nullopt;
  std::string value(64 * 1024, '\0');
  const ssize_t size =
      getxattr(path.c_str(), ("user." + std::string(name)).c_str(), value.data(), value.size());
  if (size <= 0) return std::nullopt;
  value.resize(static_cast<size_t>(size));
  return value;
}

}  // namespace files
