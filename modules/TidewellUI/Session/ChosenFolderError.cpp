#include "TidewellUI/Session/ChosenFolderError.h"

#include "CleanerCore/Model/CleaningError.h"
#include "CleanerCore/Scan/StorageScannerSkipReason.h"

std::string ChosenFolderError::message() const {
  switch (kind) {
    case notAccessibleFolder:
      return "Selected item is not an accessible folder: " + path.display();
    case unsafeRoot:
      return "Selected folder is too broad or protected for cleanup scanning: " + path.display();
    case onFurtherDisk:
      return std::string(StorageScannerSkipReason::customFolderOnFurtherDisk);
    case holdsDeviceFiles:
      return "Device backup and update folders can’t be added as custom folders.";
    case notFolder:
      return "Selected item is not a folder: " + path.display();
    case notCurrentUserHome:
      return "Select your current home folder or its Library folder only: " + path.display();
    case diskMissing:
      return CleaningError{CleaningError::diskMissing, path}.message();
    case unreachable:
      return cause.message();
  }
  return {};
}

ItemReason ChosenFolderError::reason() const {
  switch (kind) {
    case unsafeRoot:
    case onFurtherDisk:
    case notCurrentUserHome:
      return {ItemCause::outsideScope, message()};
    case holdsDeviceFiles:
      return {ItemCause::deviceFiles, message()};
    case notAccessibleFolder:
    case notFolder:
      return {ItemCause::missing, message()};
    case diskMissing:
      return {ItemCause::diskMissing, message()};
    case unreachable:
      return ItemReason::of(cause);
  }
  return {};
}
