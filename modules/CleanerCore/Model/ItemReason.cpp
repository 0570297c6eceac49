#include "CleanerCore/Model/ItemReason.h"

ItemCause itemCause(int errorCode) {
  switch (FileError{errorCode}.meaning()) {
    case ENOENT:
    case ENOTDIR:
      return ItemCause::missing;
    case EACCES:
    case EPERM:
      return ItemCause::noAccess;
    case ELOOP:
      return ItemCause::symbolicLink;
    case ESTALE:
    case ENOTEMPTY:  // Somebody has put something into a folder that was being deleted.
      return ItemCause::changed;
    case EEXIST:
      return ItemCause::nameTaken;
    case ENOSPC:
    case EDQUOT:
      return ItemCause::diskFull;
    case EROFS:
      return ItemCause::diskReadOnly;
    case EIO:
      return ItemCause::unreadable;
    case EHOSTDOWN:
    case ENOTCONN:
      return ItemCause::diskMissing;
    default:
      return ItemCause::other;
  }
}

ItemReason ItemReason::of(const FileError& error) {
  return {itemCause(error.code), error.message()};
}
