#pragma once

#include <string>

#include "TidewellUI/Wording/TidewellCopy.h"

struct CleanupCandidate;

/// What a candidate is called in a list, with whose it is where its name doesn't tell: "content-v2 (npm)".
std::string candidateTitle(const CleanupCandidate& candidate, const TidewellCopy& copy);
