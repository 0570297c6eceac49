#pragma once

#include <optional>
#include <string>
#include <vector>

/// Prints what `--help` and `--version` ask for, or which option there isn't, and gives back the exit status.
/// Nothing when the program should run.
std::optional<int> answerOptions(const std::vector<std::string>& options);
