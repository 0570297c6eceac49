#include "foundation/MachineMemory.h"

#include "foundation/SystemText.h"

MachineMemory MachineMemory::now() {
  return parse(systemText(Path("/proc/meminfo")));
}

MachineMemory MachineMemory::parse(std::string_view text) {
  const auto bytes = [text](std::string_view name) -> std::optional<std::int64_t> {
    const auto kilobytes = leadingNumber(valueAfter(text, name));
    if (!kilobytes || *kilobytes > INT64_MAX / 1024) return std::nullopt;
    return *kilobytes * 1024;
  };
  MachineMemory memory = {.total = bytes("MemTotal:"), .available = bytes("MemAvailable:")};
  const auto swap = bytes("SwapTotal:"), freeSwap = bytes("SwapFree:");
  if (swap && freeSwap && *freeSwap <= *swap) memory.swapUsed = *swap - *freeSwap;
  return memory;
}

std::optional<MemoryPressure> MachineMemory::pressure() const {
  if (!total || !available || *total <= 0) return std::nullopt;
  const double share = static_cast<double>(*available) / static_cast<double>(*total);
  if (share < 0.05) return MemoryPressure::critical;
  return share < 0.10 ? MemoryPressure::warning : MemoryPressure::normal;
}
