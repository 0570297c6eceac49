#pragma once

#include <string>
#include <vector>

#include "CleanerCore/Model/CleanupOutcome.h"
#include "TidewellUI/Wording/TidewellCopy.h"

// The words about what came of work on the user's files: a line for each thing there is to say, and none when
// all of it was done and recorded.

std::vector<std::string> outcomeLines(const MoveOutcome& outcome, const TidewellCopy& copy);
std::vector<std::string> outcomeLines(const RestoreOutcome& outcome, const TidewellCopy& copy);
/// The same with the number of things, also when all of it was done.
std::vector<std::string> restoreResultLines(const RestoreOutcome& outcome, const TidewellCopy& copy);

/// Names the first things that stayed, each with its cause, and says how many more there are.
std::vector<std::string> leftItemLines(const CleanupOutcome& outcome, const TidewellCopy& copy);
