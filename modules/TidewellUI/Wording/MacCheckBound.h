#pragma once

#include "foundation/Enumeration.h"

/// How well a size is known.
enum class MacCheckBound { exact, lowerBound, upperBound };
constexpr auto enumNames(MacCheckBound) {
  return caseNames("exact", "lowerBound", "upperBound");
}

/// For records that only know whether a size is the least that it can be.
constexpr MacCheckBound boundOfSize(bool isLowerBound) {
  return isLowerBound ? MacCheckBound::lowerBound : MacCheckBound::exact;
}
