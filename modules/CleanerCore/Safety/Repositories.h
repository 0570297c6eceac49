#pragma once

#include <optional>
#include <string_view>

#include "foundation/FolderNames.h"
#include "foundation/Path.h"

/// Folders that keep every version of somebody's work. What was never sent anywhere else lies only there, so
/// where people may work, whatever is or holds a repository is protected.
namespace Repositories {

/// Whether something called like this, in lower case, makes a repository of the folder around it (".git"), or
/// is one itself
/// ("notes.git").
bool areMarkedBy(std::string_view name);
/// Whether a folder in which these lie is one.
bool areMarkedBy(const FolderNames& names);

/// The innermost one that the folder is or lies in. A repository of the whole home folder, in which some keep
/// their settings, says nothing about what else is there.
std::optional<Path> around(const Path& folder);

}  // namespace Repositories
