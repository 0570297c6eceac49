#pragma once

#include <expected>
#include <vector>

#include "foundation/FileError.h"

/// The names in a folder as raw bytes, "." and ".." left out.
///
///     for (const char* name : *names) inspect(FileStatus::ofEntry(name, folder));
///
/// They come in the order in which the disk keeps the items, so that looking at one after the other
/// stays quick where the disk has to seek.
class FolderNames {
 public:
  FolderNames() = default;
  FolderNames(FolderNames&&) = default;
  FolderNames& operator=(FolderNames&&) = default;

  /// All names in an open folder, whatever was read from the descriptor before.
  static std::expected<FolderNames, FileError> in(int folder);
  static std::expected<FolderNames, FileError> in(const Path& folder);
  /// Only those of the folders in it; a link to a folder is none. Most file systems tell without a look
  /// at each item.
  static std::expected<FolderNames, FileError> ofFoldersIn(int folder);
  static std::expected<FolderNames, FileError> ofLinksIn(const Path& folder);

  size_t size() const { return names_.size(); }
  const char* operator[](size_t index) const { return names_[index]; }
  auto begin() const { return names_.begin(); }
  auto end() const { return names_.end(); }

 private:
  template <class Keeps>
  static std::expected<FolderNames, FileError> read(int folder, Keeps keeps);

  std::vector<char> records_;  ///< As the system wrote them. The names point into it, also after a move.
  std::vector<const char*> names_;
};
