#include "foundation/FileStatus.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <sys/sysmacros.h>
#include <unistd.h>

#include "foundation/SilentFolders.h"

namespace {

FileStatus::Kind kindOf(std::uint32_t mode) {
  if (S_ISREG(mode)) return FileStatus::Kind::file;
  if (S_ISDIR(mode)) return FileStatus::Kind::folder;
  if (S_ISLNK(mode)) return FileStatus::Kind::link;
  return FileStatus::Kind::other;
}

Date dateOf(const statx_timestamp& time) {
  return Date::fromTimespec({time.tv_sec, time.tv_nsec});
}

/// The error names no path: callers know it, and only they pay for it.
std::expected<FileStatus, FileError> ask(int folder, const char* name, int flags) {
  struct statx values;
  int result;
  do {
    result =
        statx(folder, name, flags | AT_NO_AUTOMOUNT, STATX_BASIC_STATS | STATX_BTIME | STATX_MNT_ID, &values);
  } while (result < 0 && errno == EINTR);
  // One object all along: copying it for each of a million entries would be felt.
  std::expected<FileStatus, FileError> answer;
  if (result < 0) {
    answer = std::unexpected(FileError::last());
    return answer;
  }
  FileStatus& status = *answer;
  status.kind = kindOf(values.stx_mode);
  if (!status.isFolder()) {
    status.size = static_cast<std::int64_t>(values.stx_size);
    status.allocatedSize = static_cast<std::int64_t>(values.stx_blocks) * 512;
  }
  status.linkCount = values.stx_nlink;
  status.permissions = values.stx_mode & 07777;
  status.owner = values.stx_uid;
  status.group = values.stx_gid;
  status.inode = values.stx_ino;
  status.device = makedev(values.stx_dev_major, values.stx_dev_minor);
  if (values.stx_mask & STATX_MNT_ID) status.mount = values.stx_mnt_id;
  status.isMountPoint = values.stx_attributes & STATX_ATTR_MOUNT_ROOT;
  status.modified = dateOf(values.stx_mtime);
  status.accessed = dateOf(values.stx_atime);
  status.changed = dateOf(values.stx_ctime);
  if (values.stx_mask & STATX_BTIME) status.created = dateOf(values.stx_btime);
  return answer;
}

std::expected<FileStatus, FileError> ask(const Path& path, int flags) {
  const LastLink link = flags & AT_SYMLINK_NOFOLLOW ? LastLink::itself : LastLink::followed;
  if (auto answer = expectAnswer(path, link); !answer) return std::unexpected(std::move(answer.error()));
  auto status = ask(AT_FDCWD, path.c_str(), flags);
  if (!status) status.error().path = path;
  return status;
}

}  // namespace

std::expected<FileStatus, FileError> FileStatus::of(const Path& path) {
  return ask(path, AT_SYMLINK_NOFOLLOW);
}

std::expected<FileStatus, FileError> FileStatus::followingLinks(const Path& path) {
  return ask(path, 0);
}

std::expected<FileStatus, FileError> FileStatus::ofDescriptor(int descriptor) {
  return ask(descriptor, "", AT_EMPTY_PATH);
}

std::expected<FileStatus, FileError> FileStatus::ofEntry(const char* name, int folder) {
  return ask(folder, name, AT_SYMLINK_NOFOLLOW);
}

bool FileStatus::isOwn() const {
  return owner == geteuid();
}

bool itemExists(const Path& path) {
  return FileStatus::followingLinks(path).has_value();
}

bool folderExists(const Path& path) {
  const auto status = FileStatus::followingLinks(path);
  return status && status->isFolder();
}

std::expected<void, FileError> checkWritableFolder(const Path& path) {
  if (auto answer = expectAnswer(path, LastLink::followed); !answer) return answer;
  if (faccessat(AT_FDCWD, path.c_str(), W_OK | X_OK, AT_EACCESS) == 0) return {};
  return std::unexpected(FileError{errno, path});
}

bool isExecutableFile(const Path& path) {
  const auto status = FileStatus::followingLinks(path);
  return status && status->isFile() && faccessat(AT_FDCWD, path.c_str(), X_OK, AT_EACCESS) == 0;
}
