#pragma once

#include <string>

#include "CleanerCore/Model/ItemReason.h"

/// Why something was not cleaned up, or not restored.
///
///     return std::unexpected(CleaningError{CleaningError::symbolicLink, item});
struct CleaningError {
  enum class Kind {
    pathNotAllowed,
    criticalPath,
    protectedUserData,
    symbolicLink,
    unreadableAttributes,
    cleanupCandidateChanged,           ///< It's no longer the item that the scan saw.
    cleanupCandidateRecentlyModified,  ///< Something in it is newer than the scan says.
    cleanupCandidateInUse,             ///< Its program has been started since the scan.
    cleanupValidationItemLimitExceeded,
    cleanupPostOperationVerificationFailed,
    restoreDestinationMissing,
    restoreDestinationExists,
    missingRestoreSourceIdentity,
    restoreSourceChanged,
    restoreSourcePartlyDeleted,
    folderMissing,  ///< The folder that it came from isn't there any more, or is another one.
    diskMissing,    ///< Nor is the disk, or it can't be read.
    moveToTrashUnavailable,
  };
  using enum Kind;

  Kind kind;
  Path path = {};

  /// Why the way to an item can't be relied on, from the step that could not be taken.
  static CleaningError ofStep(const FileError& step);

  /// For people, in English: a sentence about the kind, then the path.
  std::string message() const;
  ItemCause cause() const;
  ItemReason reason() const { return {cause(), message()}; }

  bool operator==(const CleaningError&) const = default;
};

/// Of a full disk, many servers say no more than that something failed.
inline constexpr FixedReason nothingStored = {
    ItemCause::other, "Nothing can be stored on the disk. It may be full or out of reach."};

// Reasons that go on with what the system said.
inline constexpr FixedReason onlyPartDeleted = {ItemCause::partlyDeleted,
                                                "Only a part of the folder could be deleted: "};
inline constexpr FixedReason folderOfAnotherUser = {ItemCause::other,
                                                    "The folder it came from belongs to another user now: "};
inline constexpr FixedReason trashNotMade = {ItemCause::noTrash,
                                             "The disk has no Trash, and none could be made there: "};
