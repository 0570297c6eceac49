#pragma once

#include "foundation/Files.h"

// The hidden names by which `files::removeLeftovers` knows what nobody needs any more. Other hidden items may
// be the only copy of something.

namespace files {

/// For a new file until it's complete.
Path draftBeside(const Path& path);

/// For the item with this file number on its way out. Should another item get the name, it won't be removed.
Path removedBeside(const Path& path, std::uint64_t inode);

}  // namespace files
