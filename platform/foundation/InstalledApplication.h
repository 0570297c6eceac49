#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "foundation/HostFolders.h"

/// What the desktop calls an app that came as a Flatpak or a snap: "Telegram" for "org.telegram.desktop".
/// Nothing when it's no longer installed.
std::optional<std::string> installedApplicationName(std::string_view identifier, const HostFolders& home);
