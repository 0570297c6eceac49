#pragma once

#include "TidewellUI/Session/LatestOutcome.h"
#include "TidewellUI/Wording/TidewellCopy.h"

// What people read and hear of the latest outcome: a line for each thing there is to say.

/// On the Clean page and what covers it. What was deleted there, the page after a move tells itself.
std::vector<std::string> outcomeNews(const LatestOutcome::Outcome& outcome, const TidewellCopy& copy);
/// On the Trash page, where what was deleted stands beside its size.
std::vector<std::string> trashNews(const LatestOutcome::Outcome& outcome, const TidewellCopy& copy);
/// Aloud. Whoever moves things has more to say about them, and does it.
std::optional<std::string> spokenNews(const LatestOutcome::Outcome& outcome, const TidewellCopy& copy);
