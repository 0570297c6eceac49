#pragma once

#include <expected>

#include "foundation/Date.h"
#include "foundation/FileError.h"

/// When anything directly in `folder` came there or was last changed, by dates that nobody can set. Long ago
/// for an empty one.
std::expected<Date, FileError> latestArrivalIn(const Path& folder);
