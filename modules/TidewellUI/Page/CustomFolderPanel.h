#pragma once

#include <vector>

#include "TidewellUI/Wording/TidewellCopy.h"
#include "foundation/Path.h"

/// Lets the user pick folders for the scan to look into as well. Empty when they cancel.
std::vector<Path> chooseCustomScanFolders(const TidewellCopy& copy);
