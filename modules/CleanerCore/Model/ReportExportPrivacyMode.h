#pragma once

#include "foundation/Enumeration.h"

/// Whether an export names files and folders.
enum class ReportExportPrivacyMode {
  full,
  redacted,  ///< Whatever could identify something is replaced, see `ReportExportRedactor`.
};
constexpr auto enumNames(ReportExportPrivacyMode) {
  return caseNames("full", "redacted");
}
