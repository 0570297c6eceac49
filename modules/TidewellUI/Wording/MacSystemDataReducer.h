#pragma once

#include "foundation/Enumeration.h"

/// Who can make a piece of the system's data smaller.
enum class MacSystemDataReducer { thisApp, user, macOS };
constexpr auto enumNames(MacSystemDataReducer) {
  return caseNames("thisApp", "user", "macOS");
}
