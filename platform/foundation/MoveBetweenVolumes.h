#pragma once

#include <expected>

#include "foundation/FileError.h"

namespace files {

/// `move` for two volumes, or two mounts of one, which cannot pass an item on by its name alone.
///
/// At every moment at least one of the two places holds the whole item. Whoever changes the item while
/// it is being copied loses nothing: the move is then taken back and fails with EBUSY.
std::expected<void, FileError> moveBetweenVolumes(const Path& from, const Path& to);

}  // namespace files
