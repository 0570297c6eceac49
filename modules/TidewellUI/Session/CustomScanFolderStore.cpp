/*
 * Publishes the list of added folders and saves each change to it. Adding and removing work on a
 * copy and hand it to `replaceFolders`, which saves before it publishes, so a failed save leaves
 * the old list in place. Load faults, refused folders and failed saves all end in
 * `lastErrorMessage`.
 */
#include "TidewellUI/Session/CustomScanFolderStore.h"

#include <algorithm>

#include "TidewellUI/Session/StoredCopy.h"
#include "text/Collation.h"

CustomScanFolderStore::CustomScanFolderStore(Settings& settings, std::string_view storageKey)
    : document_(settings, storageKey) {
  const auto saved = document_.load();
  if (saved.value) folders = *saved.value;
  if (!saved.fault) return;
  lastErrorMessage = Message([isAllLost = folders->empty(),
                              fault = saved.fault->message()](const auto& copy) {
    if (isAllLost) return copy.customFoldersLoadFailed(fault);
    return copy.text("사용자 지정 스캔 폴더 가운데 일부를 불러오지 못했습니다. 저장된 목록은 백업했습니다.",
                     "Some custom scan folders could not be loaded. The saved list was backed up.");
  });
  // The fault is settled at once with what could be read, unlike in `CleanupIgnoreStore`, which
  // waits until the user has been told.
  document_.settle(saved.value);
}

bool CustomScanFolderStore::addFolder(const Path& folder) {
  auto added = CustomScanFolder::of(folder);
  if (!added) {
    lastErrorMessage = Message([error = added.error()](const TidewellCopy& copy) {
      if (error.kind == ChosenFolderError::holdsDeviceFiles) return copy.deviceFolderNotAllowedMessage();
      if (error.kind == ChosenFolderError::onFurtherDisk) return copy.skipReasonText(error.message());
      return copy.customFoldersSaveFailed(error.message());
    });
    return false;
  }
  auto changed = *folders;
  // The new record replaces the known one and brings an id of its own, so an id kept from before
  // no longer finds this folder.
  std::erase_if(changed,
                [&](const CustomScanFolder& known) { return known.fallbackPath == added->fallbackPath; });
  changed.push_back(*std::move(added));
  std::ranges::stable_sort(changed,
                           Collation::likeFileManager(rawValue(storedCopy(document_.settings()).language)),
                           &CustomScanFolder::displayName);
  return replaceFolders(std::move(changed));
}

bool CustomScanFolderStore::addFolders(const std::vector<Path>& chosen) {
  bool isAnyAdded = false;
  std::optional<Message> lastRefusal;
  for (const Path& folder : chosen) {
    if (addFolder(folder)) {
      isAnyAdded = true;
    } else {
      // Set aside because the next success clears `lastErrorMessage`. If the first of two folders
      // is refused and the second added, the message is gone after the second and put back at the
      // end, and the result is true.
      lastRefusal = *lastErrorMessage;
    }
  }
  if (lastRefusal) lastErrorMessage = lastRefusal;
  return isAnyAdded;
}

bool CustomScanFolderStore::removeFolder(const Uuid& id) {
  auto changed = *folders;
  // An unknown id ends here without saving, and a message that is showing stays.
  if (std::erase_if(changed, [&](const CustomScanFolder& folder) { return folder.id == id; }) == 0)
    return false;
  return replaceFolders(std::move(changed));
}

void CustomScanFolderStore::clearError() {
  lastErrorMessage = std::nullopt;
}

bool CustomScanFolderStore::replaceFolders(std::vector<CustomScanFolder> changed) {
  if (const auto saved = document_.save(changed); !saved) {
    lastErrorMessage = Message([reason = saved.error().message()](const TidewellCopy& copy) {
      return copy.customFoldersSaveFailed(reason);
    });
    return false;
  }
  folders = std::move(changed);
  lastErrorMessage = std::nullopt;
  return true;
}
