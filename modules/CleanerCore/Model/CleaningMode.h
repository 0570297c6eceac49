#pragma once

#include "foundation/Enumeration.h"

/// What a cleanup does with things.
enum class CleaningMode {
  moveToTrash,  ///< From where they can be restored.
  deletePermanently,
};
constexpr auto enumNames(CleaningMode) {
  return caseNames("moveToTrash", "deletePermanently");
}
