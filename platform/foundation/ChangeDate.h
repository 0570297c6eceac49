#pragma once

#include <expected>

#include "foundation/Date.h"
#include "foundation/FileError.h"

/// When the item at `path` came to its place, or was last changed in any way. Unlike `FileStatus::modified`,
/// nobody can set this date: what was unpacked or moved today shows it, whatever dates it brought along.
std::expected<Date, FileError> lastChange(const Path& path);
