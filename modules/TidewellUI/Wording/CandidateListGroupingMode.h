#pragma once

#include "foundation/Enumeration.h"

/// How the list of candidates is divided.
enum class CandidateListGroupingMode { flat, category, safety };
constexpr auto enumNames(CandidateListGroupingMode) {
  return caseNames("flat", "category", "safety");
}
