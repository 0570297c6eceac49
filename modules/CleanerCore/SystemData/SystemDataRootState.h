#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "foundation/Path.h"

/// What lies at the root of a measurement.
enum class SystemDataRootState { file, missing, unreadable, symlinked, directory };

namespace SystemDataPaths {

/// Why `root` must not be read: it or a folder on the way to it is missing, can't be asked, or is a link
/// that could lead anywhere. Nothing when the way is clear; the caller then looks at the root itself.
///
/// The way begins below the innermost of the `trustedBases` that holds the root, else at "/". Each step is
/// told to `willExamine` before it is looked at.
std::optional<SystemDataRootState> rootState(const Path& root, const std::vector<Path>& trustedBases,
                                             const std::function<void(const Path&)>& willExamine = {});

}  // namespace SystemDataPaths
