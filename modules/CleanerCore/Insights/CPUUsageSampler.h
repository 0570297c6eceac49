#pragma once

#include <mutex>
#include <optional>

#include "foundation/MachineLoad.h"

/// Tells how busy the processors were since it was last asked. Threads may share one.
class CPUUsageSampler {
 public:
  /// The busy share, from 0 to 1, between the last ticks and these. Nothing for the first ones, and when
  /// no time has passed.
  std::optional<double> sample(const ProcessorTicks& ticks);

 private:
  std::mutex mutex_;
  std::optional<ProcessorTicks> previousSample_;
};
