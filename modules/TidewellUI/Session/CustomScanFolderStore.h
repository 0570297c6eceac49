#pragma once

#include "TidewellUI/Session/CustomScanFolder.h"
#include "TidewellUI/Session/SavedDocument.h"
#include "TidewellUI/Wording/Message.h"

/// The folders that the user has added to the scan, kept in the settings.
///
/// The changes say whether they made one. When a folder is refused or can't be saved, everything is as before
/// and `lastErrorMessage` says why. Whether the folders are still there, each scan finds out.
class CustomScanFolderStore : public Observable {
 public:
  static constexpr std::string_view defaultStorageKey = "tidewell.customScanFolders.v1";

  explicit CustomScanFolderStore(Settings& settings = Settings::standard(),
                                 std::string_view storageKey = defaultStorageKey);

  /// By name, since the last one was added.
  Published<std::vector<CustomScanFolder>> folders{this};
  Published<std::optional<Message>> lastErrorMessage{this};

  /// A folder that is there already is remembered anew.
  bool addFolder(const Path& folder);
  /// Adds each that can be. The message is that of the last one that was refused, if any was.
  bool addFolders(const std::vector<Path>& chosen);
  bool removeFolder(const Uuid& id);
  void clearError();

 private:
  bool replaceFolders(std::vector<CustomScanFolder> changed);

  const SavedDocument<std::vector<CustomScanFolder>> document_;
};
