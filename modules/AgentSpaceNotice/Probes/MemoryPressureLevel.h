#pragma once

#include "foundation/Enumeration.h"
#include "foundation/MachineMemory.h"

/// How short of memory the machine is; a worse level is a greater one. Files hold 1, 2 or 4.
using MemoryPressureLevel = MemoryPressure;
constexpr auto numberedCases(MemoryPressureLevel) {
  return std::array{MemoryPressureLevel::normal, MemoryPressureLevel::warning, MemoryPressureLevel::critical};
}
