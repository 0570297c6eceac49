#include "foundation/FolderNames.h"

#include <algorithm>
#include <dirent.h>
#include <string_view>
#include <unistd.h>

#include "foundation/Descriptor.h"
#include "foundation/FileStatus.h"

template <class Keeps>
std::expected<FolderNames, FileError> FolderNames::read(int folder, Keeps keeps) {
  FolderNames result;
  if (lseek(folder, 0, SEEK_SET) < 0) return std::unexpected(FileError::last());
  alignas(dirent64) char some[32 * 1024];
  for (;;) {
    const ssize_t count = getdents64(folder, some, sizeof some);
    if (count == 0) break;
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) return std::unexpected(FileError::last());
    result.records_.insert(result.records_.end(), some, some + count);
  }

  std::vector<std::pair<ino64_t, const char*>> byInode;
  for (size_t at = 0; at < result.records_.size();) {
    const auto* record = reinterpret_cast<const dirent64*>(&result.records_[at]);
    at += record->d_reclen;
    const std::string_view name = record->d_name;
    if (name != "." && name != ".." && keeps(*record)) byInode.emplace_back(record->d_ino, record->d_name);
  }
  std::ranges::sort(byInode, {}, &std::pair<ino64_t, const char*>::first);
  result.names_.reserve(byInode.size());
  for (const auto& [inode, name] : byInode) result.names_.push_back(name);
  return result;
}

std::expected<FolderNames, FileError> FolderNames::in(int folder) {
  return read(folder, [](const dirent64&) { return true; });
}

std::expected<FolderNames, FileError> FolderNames::in(const Path& folder) {
  const auto opened = Descriptor::openFolder(folder);
  if (!opened) return std::unexpected(opened.error());
  return in(opened->get());
}

std::expected<FolderNames, FileError> FolderNames::ofFoldersIn(int folder) {
  return read(folder, [folder](const dirent64& record) {
    if (record.d_type != DT_UNKNOWN) return record.d_type == DT_DIR;
    const auto status = FileStatus::ofEntry(record.d_name, folder);
    return status && status->isFolder();
  });
}

std::expected<FolderNames, FileError> FolderNames::ofLinksIn(const Path& folder) {
  const auto opened = Descriptor::openFolder(folder);
  if (!opened) return std::unexpected(opened.error());
  return read(opened->get(), [&](const dirent64& record) {
    if (record.d_type != DT_UNKNOWN) return record.d_type == DT_LNK;
    const auto status = FileStatus::ofEntry(record.d_name, opened->get());
    return status && status->isLink();
  });
}
