#include "CleanerCore/Model/CleaningError.h"

#include <string_view>

namespace {

std::string_view beginningOf(CleaningError::Kind kind) {
  switch (kind) {
    case CleaningError::pathNotAllowed:
      return "Path is outside the active scan scope: ";
    case CleaningError::criticalPath:
      return "Refusing to clean critical path: ";
    case CleaningError::protectedUserData:
      return "Refusing to clean protected user data path: ";
    case CleaningError::symbolicLink:
      return "Refusing to clean symbolic link: ";
    case CleaningError::unreadableAttributes:
      return "Could not verify file attributes safely: ";
    case CleaningError::cleanupCandidateChanged:
      return "Refusing to clean because the item changed since it was scanned: ";
    case CleaningError::cleanupCandidateRecentlyModified:
      return "Refusing to clean because the item changed since the scan result: ";
    case CleaningError::cleanupCandidateInUse:
      return "Refusing to clean because its program is running: ";
    case CleaningError::cleanupValidationItemLimitExceeded:
      return "Refusing to clean because validation exceeded the scanned item limit: ";
    case CleaningError::cleanupPostOperationVerificationFailed:
      return "Could not verify cleanup operation after it completed: ";
    case CleaningError::restoreDestinationMissing:
      return "Could not restore because the trashed item is missing: ";
    case CleaningError::restoreDestinationExists:
      return "Could not restore because an item already exists at: ";
    case CleaningError::missingRestoreSourceIdentity:
      return "Could not restore because the trashed item identity is unavailable: ";
    case CleaningError::restoreSourceChanged:
      return "Could not restore because the trashed item changed: ";
    case CleaningError::restoreSourcePartlyDeleted:
      return "Could not restore because a part of the trashed item was deleted: ";
    case CleaningError::folderMissing:
      return "The folder it came from is gone or was replaced: ";
    case CleaningError::diskMissing:
      return "Its disk is missing or cannot be read: ";
    case CleaningError::moveToTrashUnavailable:
      return "Move to Trash is only available on macOS";
  }
  return {};
}

}  // namespace

CleaningError CleaningError::ofStep(const FileError& step) {
  if (step.code == EHOSTDOWN) return {diskMissing, step.path};
  return {step.code == ELOOP ? symbolicLink : unreadableAttributes, step.path};
}

ItemCause CleaningError::cause() const {
  switch (kind) {
    case pathNotAllowed:
    case criticalPath:
      return ItemCause::outsideScope;
    case protectedUserData:
      return ItemCause::protectedData;
    case symbolicLink:
      return ItemCause::symbolicLink;
    case unreadableAttributes:
    case missingRestoreSourceIdentity:
      return ItemCause::unreadable;
    case cleanupCandidateChanged:
    case cleanupCandidateRecentlyModified:
    case restoreSourceChanged:
      return ItemCause::changed;
    case cleanupCandidateInUse:
      return ItemCause::inUse;
    case cleanupValidationItemLimitExceeded:
      return ItemCause::tooLarge;
    case restoreDestinationMissing:
      return ItemCause::missing;
    case restoreDestinationExists:
      return ItemCause::nameTaken;
    case restoreSourcePartlyDeleted:
      return ItemCause::partlyDeleted;
    case folderMissing:
      return ItemCause::folderMissing;
    case diskMissing:
      return ItemCause::diskMissing;
    case moveToTrashUnavailable:
      return ItemCause::noTrash;
    case cleanupPostOperationVerificationFailed:
      return ItemCause::other;
  }
  return ItemCause::other;
}

std::string CleaningError::message() const {
  std::string text(beginningOf(kind));
  if (kind != moveToTrashUnavailable) text += path.display();
  return text;
}
