#pragma once

#include <set>

#include "foundation/Path.h"
#include "foundation/SystemFolders.h"

/// Those of `projects` that the user's own commands, timers and launchers name, or lead into. What they start
/// may be asked for once a month.
std::set<Path> namedByOwnCommands(const std::set<Path>& projects, const SystemFolders& system);
