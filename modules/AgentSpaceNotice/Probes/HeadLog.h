#pragma once

#include <optional>
#include <string>

#include "AgentSpaceNotice/Probes/Arrival.h"
#include "foundation/FolderWalk.h"

/// The commit that a working tree was at when something came into it, going by git's log of that.
/// `repository` is the folder with git's own files for this tree. Nothing when it had no commit yet, or when
/// that can't be told: git forgets what is some months old, and a copy may have lost its dates.
std::optional<std::string> commitAt(const Arrival& arrival, const Path& repository);

/// Whether a file is that log, and says that somebody has committed there. What they did may lie nowhere
/// else.
bool tellsOfCommits(const FolderWalk::Entry& file);
