#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/Path.h"

/// Whether a path may stand in a text for an agent: at most 240 letters, numbers and ". - _ / @ +", not
/// starting with "-". Nothing else gets through, so no file name can pass for an instruction.
bool isDisplayablePath(std::string_view path);

/// How an agent's shell can reach `item`, a real path: by that, which is right wherever the shell stands.
/// Where it can't be shown, as seen from `steadyFolder`, in which all of the agent's next commands start:
/// "../build". Nothing without such a folder, when that can't be shown either, or when it would lead some
/// commands elsewhere.
std::optional<std::string> displayablePath(const Path& item, const std::optional<Path>& steadyFolder);
