#pragma once

#include <variant>

#include "TidewellUI/Wording/MacCheckBundle.h"
#include "TidewellUI/Wording/MacDeviceFileKind.h"
#include "TidewellUI/Wording/MacInsightFileSection.h"

enum class MacCheckDetailPage;

/// Which page of details covers the Clean page.
using MacCheckDetailRoute =
    std::variant<MacCheckBundle, MacInsightFileSection, MacDeviceFileKind, MacCheckDetailPage>;
