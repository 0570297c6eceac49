#pragma once

#include <functional>

#include "TidewellUI/Session/HomeAccessBookmark.h"
#include "TidewellUI/Session/MacAccessPolicy.h"
#include "TidewellUI/Wording/TidewellCopy.h"
#include "views/View.h"

/// For desktops that let programs read the whole disk only if the user says so in their settings.
struct FullDiskAccessRow {
  bool hasPassedProbe = false;
  TidewellCopy copy;
  std::function<void()> onOpenSettings;

  View body(ViewContext& context) const;
};

/// The home folder, for an edition that may only look into what it was shown.
struct HomeFolderRow {
  std::optional<HomeAccessBookmark> bookmark;
  std::optional<std::string> obstacle = {};  ///< Works with that access now.
  TidewellCopy copy;
  std::function<void()> onGrant;
  std::function<void()> onRevoke;

  View body(ViewContext& context) const;
};

/// Says how much the last check couldn't read.
struct AccessDiagnosticsRow {
  std::int64_t permissionSkipCount = 0;
  TidewellCopy copy;

  View body(ViewContext& context) const;
};
