#pragma once

#include <string>

#include "foundation/Path.h"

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
    cleanupValidationItemLimitExceeded,
    cleanupPostOperationVerificationFailed,
    restoreDestinationMissing,
    restoreDestinationExists,
    missingRestoreSourceIdentity,
    restoreSourceChanged,
    moveToTrashUnavailable,
  };
  using enum Kind;

  Kind kind;
  Path path = {};

  /// For people, in English: a sentence about the kind, then the path. Others tell the cases apart by
  /// these texts.
  std::string message() const;

  bool operator==(const CleaningError&) const = default;
};
