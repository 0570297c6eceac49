#pragma once

#include <optional>

#include "foundation/Path.h"

/// The one form in which folders are stored and compared here: the place that an absolute path leads to, or
/// the standardized path when nothing is there or it gives no answer. Nothing for a relative path.
std::optional<Path> canonicalFolderPath(const Path& folder);
