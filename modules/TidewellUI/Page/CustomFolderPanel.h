#pragma once

#include "TidewellUI/Session/CustomScanFolderStore.h"
#include "TidewellUI/Wording/TidewellCopy.h"

/// Lets the user add folders to the scan, and has those spoken that were added. False when there were none.
bool addChosenScanFolders(CustomScanFolderStore& store, const TidewellCopy& copy);
