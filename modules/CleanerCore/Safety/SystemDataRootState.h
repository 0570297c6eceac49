#pragma once

#include <optional>
#include <vector>

#include "foundation/Path.h"

/// Why the root of a measurement must not be read.
enum class SystemDataRootState {
  missing,
  unreadable,
  symlinked,  ///< It or a folder on the way to it is a link that could lead anywhere.
};

namespace SystemDataPaths {

/// What stands in the way to `root`, or at its end; nothing when the way is clear. The way begins below the
/// innermost of the `trustedBases` that holds the root, else at "/".
std::optional<SystemDataRootState> rootState(const Path& root, const std::vector<Path>& trustedBases);

}  // namespace SystemDataPaths
