#pragma once

#include <variant>

#include "TidewellUI/Wording/MacCheckBundle.h"
#include "TidewellUI/Wording/MacDeviceFileKind.h"
#include "TidewellUI/Wording/MacInsightFileSection.h"

/// The pages that need no more than their name.
enum class MacCheckDetailPage { customFolders, trash, systemData };

/// Which page of details covers the Clean page.
using MacCheckDetailRoute =
    std::variant<MacCheckBundle, MacInsightFileSection, MacDeviceFileKind, MacCheckDetailPage>;
