#pragma once

#include <functional>

#include "TidewellUI/Page/MacSettingsInfoKey.h"
#include "TidewellUI/Session/CustomScanFolderStore.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// The folders that the user has added to the scan, with what adds and removes them.
struct ScanOptionsSection {
  CustomScanFolderStore* folders;
  TidewellCopy copy;
  /// What is said of them for those who ask.
  MacSettingsInfo info;
  /// Goes on, and the folders stay as they are meanwhile.
  std::optional<std::string> obstacle = {};
  std::function<void()> onScopeChange;
  std::function<void(const Path&)> onReveal;

  View body(ViewContext& context) const;

 private:
  void addFolders() const;
  View row(const CustomScanFolder& folder) const;
};
