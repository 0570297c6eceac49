#pragma once

#include "foundation/Enumeration.h"

/// The places of the dashboard's window, in the order in which its sidebar lists them.
enum class MacDashboardSection {
  dashboard,  ///< Clean: the check and what follows from it.
  agents,
  reviewEvidence,  ///< Records.
  settings,
};
constexpr auto enumNames(MacDashboardSection) {
  return caseNames("dashboard", "agents", "reviewEvidence", "settings");
}
