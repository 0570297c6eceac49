#pragma once

#include <cerrno>
#include <string>

#include "foundation/Path.h"

/// Why the system refused something about a file.
struct FileError {
  /// One of the `errno` numbers.
  int code = 0;
  /// What it was about; may be empty.
  Path path = {};

  /// The last error of the calling thread.
  static FileError last(Path about = {}) { return {errno, std::move(about)}; }

  /// Nothing lies at the path; every other failure means that we cannot tell.
  bool isMissing() const { return code == ENOENT || code == ENOTDIR; }
  /// There is no room left, on the disk or in what the user may take of it.
  bool isOfFullDisk() const { return code == ENOSPC || code == EDQUOT; }

  /// The code, where several say the same to people: EHOSTDOWN for a disk that doesn't answer, ENOTCONN for
  /// one that was taken away, EIO for what is damaged.
  int meaning() const;
  /// The system's text for the code ("Permission denied"), in English whatever the locale: the
  /// reasons that people read are sorted by these words.
  std::string message() const;

  bool operator==(const FileError&) const = default;
};
