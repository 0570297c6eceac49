#pragma once

#include "foundation/Enumeration.h"

/// The groups in which a check shows what it found, in this order everywhere.
enum class MacCheckBundle { cachesAndLogs, developerCaches, otherDeveloperFiles, appCaches };
constexpr auto enumNames(MacCheckBundle) {
  return caseNames("cachesAndLogs", "developerCaches", "otherDeveloperFiles", "appCaches");
}
