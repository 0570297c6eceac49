#pragma once

#include "foundation/Enumeration.h"

/// The lists of files that the insights into the storage have.
enum class MacInsightFileSection { largeFiles, downloads, duplicates, security };
constexpr auto enumNames(MacInsightFileSection) {
  return caseNames("largeFiles", "downloads", "duplicates", "security");
}
