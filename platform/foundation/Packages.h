#pragma once

#include <algorithm>
#include <array>
#include <string>
#include <string_view>

#include "foundation/Ascii.h"
#include "foundation/Path.h"

/// Folders with one of these extensions are shown to people as a single item.
constexpr std::array<std::string_view, 9> packageExtensions = {
    "app", "appex", "bundle", "framework", "kext", "plugin", "photoslibrary", "musiclibrary", "tvlibrary"};

/// Whether a folder of that name is a package; letter case doesn't matter.
inline bool isPackageName(std::string_view name) {
  const std::string extension = asciiLowercased(Path(std::string(name)).extension());
  return std::ranges::find(packageExtensions, extension) != packageExtensions.end();
}
