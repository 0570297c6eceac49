#pragma once

#include <algorithm>
#include <array>
#include <string_view>

/// The reasons of skipped items. Others tell them apart by the exact text. Any other reason is what the
/// system said about something that could not be read.
namespace StorageScannerSkipReason {

inline constexpr std::string_view folderDoesNotExist = "Folder does not exist";
inline constexpr std::string_view couldNotEnumerateFolder = "Could not enumerate folder";
inline constexpr std::string_view folderDoesNotAnswer = "Folder does not answer";
inline constexpr std::string_view otherVolume = "Another disk or a network folder is mounted here";
inline constexpr std::string_view scanRootIsNotCandidate = "Scan root itself is not a cleanup candidate";
inline constexpr std::string_view symbolicLinkSkipped = "Symbolic links are skipped for safety";
inline constexpr std::string_view protectedUserDataPath = "Protected user data path";
inline constexpr std::string_view containsProtectedUserData = "Contains protected user data";
inline constexpr std::string_view recentlyModified = "Recently modified";
inline constexpr std::string_view emptyItem = "Empty item";
inline constexpr std::string_view folderInventoryLimitExceeded = "Folder inventory limit exceeded";
inline constexpr std::string_view deviceFileNotFullyRead =
    "Could not read every item inside this device file; not offered for cleanup";
inline constexpr std::string_view customFolderHoldsDeviceFiles =
    "Custom folder holds device backups or update files and is not scanned";
inline constexpr std::string_view couldNotEnumeratePackage = "Could not enumerate package";
inline constexpr std::string_view duplicateHashBudgetExceeded = "Duplicate hash budget exceeded";
inline constexpr std::string_view duplicateFingerprintBudgetExceeded =
    "Duplicate fingerprint budget exceeded";
inline constexpr std::string_view searchTimeExceeded = "Not enough time to search all of it";
inline constexpr std::string_view customFolderAccessRefused =
    "Could not start security-scoped access for custom folder. Remove and add the folder again, or grant "
    "Files & Folders or Full Disk Access.";
inline constexpr std::string_view homeFolderAccessRefused =
    "Could not start security-scoped access for the home folder grant. Revoke and re-grant home folder "
    "access from Settings, then rescan.";

/// Those that follow from the rules for safe cleanups, whatever could be read.
inline constexpr std::array policyReasons = {
    folderDoesNotExist,        scanRootIsNotCandidate, symbolicLinkSkipped, protectedUserDataPath,
    containsProtectedUserData, recentlyModified,       emptyItem,           customFolderHoldsDeviceFiles};

/// Whether the reason tells of something that the scan could not read.
constexpr bool isAccessProblem(std::string_view reason) {
  return std::ranges::find(policyReasons, reason) == policyReasons.end();
}

}  // namespace StorageScannerSkipReason
