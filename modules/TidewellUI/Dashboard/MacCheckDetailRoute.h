#pragma once

#include <variant>

#include "TidewellUI/Check/MacCheckBundle.h"
#include "TidewellUI/Check/MacDeviceFileKind.h"
#include "TidewellUI/Insights/MacInsightFileSection.h"

/// The pages that need no more than their name.
enum class MacCheckDetailPage { customFolders, trash, systemData };

/// Which page of details covers the Clean page.
using MacCheckDetailRoute =
    std::variant<MacCheckBundle, MacInsightFileSection, MacDeviceFileKind, MacCheckDetailPage>;
