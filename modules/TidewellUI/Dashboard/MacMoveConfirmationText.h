#pragma once

#include "TidewellUI/Check/MacCheckCandidates.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// What the last question before a move to the Trash says: how much of which group goes, and what to mind.
std::string moveConfirmationText(const MacCheckCandidates& moved, const ScanReport& report,
                                 const TidewellCopy& copy);
