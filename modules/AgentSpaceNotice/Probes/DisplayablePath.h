#pragma once

#include <string_view>

/// Whether a path may stand in a text for an agent: at most 240 letters, numbers and ". - _ / @ +", not
/// starting with "-". Nothing else gets through, so no file name can pass for an instruction.
bool isDisplayablePath(std::string_view path);
