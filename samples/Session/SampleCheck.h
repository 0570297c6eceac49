#pragma once

#include <map>
#include <set>

#include "CleanerCore/Model/CleanResult.h"
#include "CleanerCore/Model/ScanReport.h"
#include "CleanerCore/Scan/DeviceBackupDescription.h"

/// A finished check of a made-up home, the same each time: with something of every kind that a scan finds,
/// and names, sizes and ages that are awkward to show.
namespace SampleCheck {

inline constexpr Date scannedAt = {800'000'000};  ///< 9 May 2026.
inline const Path home("/home/mina");

ScanReport report();
/// What a scan chooses by itself.
std::set<std::string> selectedIDs(const ScanReport& report);
std::map<std::string, DeviceBackupDescription> deviceBackupDescriptions();

/// The same computer before the caches of other apps were looked at.
ScanReport withoutAppCaches();
/// Nothing to clean up.
ScanReport clean();
/// As much as a full disk holds, to see whether a page stays quick.
ScanReport large(int candidateCount);

/// After the chosen things were moved to the Trash, but for one.
CleanResult moved();

}  // namespace SampleCheck
