#pragma once

#include <optional>

#include "foundation/FolderNames.h"
#include "foundation/Path.h"

/// Folders that another program keeps equal on several devices: what is taken out here may go there, too.
namespace SyncedFolders {

/// Whether a folder in which these lie is one.
bool areMarkedBy(const FolderNames& names);

/// The innermost one that the folder lies in.
std::optional<Path> around(const Path& folder);

}  // namespace SyncedFolders
