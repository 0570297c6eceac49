#pragma once

#include "foundation/FileError.h"

/// Whether something failed for lack of room, on the disk or in what the user may take of it.
inline bool isOfFullDisk(const FileError& error) {
  return error.code == ENOSPC || error.code == EDQUOT;
}
