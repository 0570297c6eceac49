#pragma once

#include <vector>

#include "foundation/Path.h"

// A folder of a machine that is off, or of a program that hangs, keeps everybody waiting who asks for it,
// maybe for ever. Before a folder is searched that may be one, ask here:

/// Whether anything can be said of `path`, be it that there is nothing. Waits that many seconds for an
/// answer, but no second time for the same place.
bool doesAnswer(const Path& path, double patience = 4);
/// Those that `doesAnswer` has waited for, and that haven't answered since.
std::vector<Path> silentFolders();
