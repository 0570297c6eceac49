#pragma once

#include <optional>
#include <vector>

#include "foundation/Path.h"

// What git's own files say about other places. Anybody may have written them.

/// Where the repository lies to which a file called ".git" leads, as submodules have one. Nothing when it
/// says nothing of the kind.
std::optional<Path> repositoryBehind(const Path& gitFile);

/// Where a repository finds what it doesn't keep itself, going by its folder "objects": a clone made with
/// "--shared" is broken without the one that it was made from.
std::vector<Path> lendersTo(const Path& objects);
