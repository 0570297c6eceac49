#pragma once

#include "CleanerCore/Model/ItemReason.h"

/// Why a folder that the user has chosen won't do: to be scanned as well, or to stand for the home.
struct ChosenFolderError {
  enum class Kind {
    notAccessibleFolder,
    unsafeRoot,
    onFurtherDisk,
    holdsDeviceFiles,
    notFolder,
    notCurrentUserHome,
    diskMissing,  ///< What lies there is only the place for its disk.
    unreachable,  ///< The system refused; see `cause`.
  };
  using enum Kind;

  Kind kind;
  Path path = {};
  FileError cause = {};

  /// In English, as every reason for which a scan skips something.
  std::string message() const;
  ItemReason reason() const;

  bool operator==(const ChosenFolderError&) const = default;
};
