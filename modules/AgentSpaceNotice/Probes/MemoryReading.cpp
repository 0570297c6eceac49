#include "AgentSpaceNotice/Probes/MemoryReading.h"

MemoryReading MemoryReading::current() {
  const MachineMemory memory = MachineMemory::now();
  return {.level = memory.pressure(), .swapUsedBytes = memory.swapUsed, .physicalBytes = memory.total};
}
