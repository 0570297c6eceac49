#pragma once

#include "foundation/Enumeration.h"

/// The results that can be exported.
enum class ScanResultExportSource { cleanup, macInsights };
constexpr auto enumNames(ScanResultExportSource) {
  return caseNames("cleanup", "macInsights");
}
