#include "TidewellUI/Session/CustomScanFolderStore.h"

#include <algorithm>

#include "TidewellUI/Session/StoredCopy.h"
#include "text/Collation.h"

CustomScanFolderStore::CustomScanFolderStore(Settings& settings, std::string_view storageKey)
    : document_(settings, storageKey) {
  auto saved = document_.loadOrRecover();
  if (!saved) {
    lastErrorMessage = storedCopy(settings).customFoldersLoadFailed(saved.error().message());
  } else if (*saved) {
    folders = **std::move(saved);
  }
}

bool CustomScanFolderStore::addFolder(const Path& folder) {
  const TidewellCopy copy = storedCopy(document_.settings());
  auto added = CustomScanFolder::of(folder);
  if (!added) {
    lastErrorMessage = added.error().kind == ChosenFolderError::holdsDeviceFiles
                           ? copy.deviceFolderNotAllowedMessage()
                           : copy.customFoldersSaveFailed(added.error().message());
    return false;
  }
  auto changed = *folders;
  std::erase_if(changed,
                [&](const CustomScanFolder& known) { return known.fallbackPath == added->fallbackPath; });
  changed.push_back(*std::move(added));
  std::ranges::stable_sort(changed, Collation::likeFileManager(rawValue(copy.language)),
                           &CustomScanFolder::displayName);
  return replaceFolders(std::move(changed));
}

bool CustomScanFolderStore::addFolders(const std::vector<Path>& chosen) {
  bool isAnyAdded = false;
  std::optional<std::string> lastRefusal;
  for (const Path& folder : chosen) {
    if (addFolder(folder)) {
      isAnyAdded = true;
    } else {
      lastRefusal = *lastErrorMessage;
    }
  }
  if (lastRefusal) lastErrorMessage = lastRefusal;
  return isAnyAdded;
}

bool CustomScanFolderStore::removeFolder(const Uuid& id) {
  auto changed = *folders;
  if (std::erase_if(changed, [&](const CustomScanFolder& folder) { return folder.id == id; }) == 0)
    return false;
  return replaceFolders(std::move(changed));
}

void CustomScanFolderStore::clearError() {
  lastErrorMessage = std::nullopt;
}

bool CustomScanFolderStore::replaceFolders(std::vector<CustomScanFolder> changed) {
  if (const auto saved = document_.save(changed); !saved) {
    lastErrorMessage = storedCopy(document_.settings()).customFoldersSaveFailed(saved.error().message());
    return false;
  }
  document_.removeBackup();
  folders = std::move(changed);
  lastErrorMessage = std::nullopt;
  return true;
}
