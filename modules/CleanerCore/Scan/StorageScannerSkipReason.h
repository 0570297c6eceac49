#pragma once

#include "CleanerCore/Model/ItemReason.h"
#include "CleanerCore/Model/SkippedItem.h"

/// The reasons of skipped items. Any other reason is what the system said about something that could not be
/// read.
namespace StorageScannerSkipReason {

inline constexpr FixedReason folderDoesNotExist = {ItemCause::missing, "Folder does not exist"};
inline constexpr FixedReason couldNotEnumerateFolder = {ItemCause::noAccess, "Could not enumerate folder"};
inline constexpr FixedReason folderDoesNotAnswer = {ItemCause::diskMissing, "Folder does not answer"};
inline constexpr FixedReason otherVolume = {ItemCause::otherVolume,
                                            "Another disk, subvolume or network folder begins here"};
inline constexpr FixedReason folderOnMissingDisk = {ItemCause::diskMissing,
                                                    "Its disk isn't there. Connect it, then check again."};
inline constexpr FixedReason noTrash = {ItemCause::noTrash, "The disk has no Trash"};
/// These two end with what to enter.
inline constexpr FixedReason trashToBeAllowed = {
    ItemCause::noTrash,
    "The disk has no Trash, and only the administrator can allow one. Run this in a terminal, then check "
    "again: "};
inline constexpr FixedReason diskOfAdministrator = {
    ItemCause::noTrash,
    "All of the disk belongs to the administrator. Add this to its options in /etc/fstab, restart the "
    "computer, then check again: "};
/// Not with `-R`: what root has thrown away can share its files with backups, whose owner would change.
inline constexpr FixedReason trashOfAdministrator = {
    ItemCause::trashOfAdministrator,
    "The Trash belongs to the administrator. To make it yours, run “sudo chown $USER "
    "~/.local/share/Trash{,/files,/info}” in a terminal."};
inline constexpr FixedReason scanRootIsNotCandidate = {ItemCause::scanRoot,
                                                       "Scan root itself is not a cleanup candidate"};
inline constexpr FixedReason symbolicLinkSkipped = {ItemCause::symbolicLink,
                                                    "Symbolic links are skipped for safety"};
inline constexpr FixedReason protectedUserDataPath = {ItemCause::protectedData, "Protected user data path"};
inline constexpr FixedReason containsProtectedUserData = {ItemCause::protectedData,
                                                          "Contains protected user data"};
inline constexpr FixedReason underVersionControl = {ItemCause::underVersionControl,
                                                    "Holds work under version control"};
inline constexpr FixedReason listenedTo = {ItemCause::inUse, "A running program may need it"};
inline constexpr FixedReason recentlyModified = {ItemCause::recentlyModified, "Recently modified"};
inline constexpr FixedReason writtenBySession = {ItemCause::writtenBySession, recentlyModified.text};
inline constexpr FixedReason emptyItem = {ItemCause::empty, "Empty item"};
inline constexpr FixedReason freesNothing = {
    ItemCause::freesNothing, "Frees no space, since its files are in use in other folders as well"};
inline constexpr FixedReason folderInventoryLimitExceeded = {ItemCause::tooLarge,
                                                             "Folder inventory limit exceeded"};
/// What lies in it can't be moved; or, once it was moved, not be deleted.
inline constexpr FixedReason folderIsClosed = {
    ItemCause::closedFolder,
    "You have no access to this folder; change its permissions in the file manager, then check again."};
inline constexpr FixedReason folderOfAdministrator = {
    ItemCause::closedFolder,
    "This folder belongs to the administrator. To make it yours, run “sudo chown -R $USER” followed by its "
    "path in a terminal."};
/// As on a server that numbers its users differently.
inline constexpr FixedReason homeOfAnotherUser = {
    ItemCause::closedFolder,
    "This folder belongs to another user, and nothing of other users is offered. If it lies on a server, "
    "ask its administrator: users may have other numbers there."};
/// Why nothing can be thrown away in a folder, though people may write there, or could if its disk were
/// mounted for them.
std::optional<ItemReason> whyNothingCanGo(const Path& folder);
/// Names a folder that can't be opened or changed, and says why, or what to do about it. `administrators`
/// is said of those of the administrator. Only in known caches may people be told to take one over: elsewhere
/// a service may keep its data there, and would lose it.
SkippedItem closedFolder(const FileError& refusal, const FixedReason& administrators = protectedUserDataPath);
inline constexpr FixedReason customFolderHoldsDeviceFiles = {
    ItemCause::deviceFiles, "Custom folder holds device backups or update files and is not scanned"};
inline constexpr FixedReason customFolderOnFurtherDisk = {
    ItemCause::outsideScope, "Folders on other disks, such as USB sticks, can't be added."};
inline constexpr FixedReason duplicateHashBudgetExceeded = {ItemCause::notCompared,
                                                            "Duplicate hash budget exceeded"};
inline constexpr FixedReason duplicateFingerprintBudgetExceeded = {ItemCause::notCompared,
                                                                   "Duplicate fingerprint budget exceeded"};
inline constexpr FixedReason searchTimeExceeded = {ItemCause::noTime, "Not enough time to search all of it"};
inline constexpr FixedReason customFolderAccessRefused = {
    ItemCause::folderNotGranted,
    "Could not start security-scoped access for custom folder. Remove and add the folder again, or grant "
    "Files & Folders or Full Disk Access."};
inline constexpr FixedReason homeFolderAccessRefused = {
    ItemCause::folderNotGranted,
    "Could not start security-scoped access for the home folder grant. Revoke and re-grant home folder "
    "access from Settings, then rescan."};

}  // namespace StorageScannerSkipReason
