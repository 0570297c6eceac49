#pragma once

#include "foundation/Enumeration.h"

/// The kinds of file that reports can be exported to; the raw value is the file's extension.
enum class ScanResultExportFormat { json, csv };
constexpr auto enumNames(ScanResultExportFormat) {
  return caseNames("json", "csv");
}
