#include "AgentSpaceNotice/Probes/ProbeClock.h"

#include "foundation/Clock.h"

ProbeClock steadyClock() {
  return [start = Date::now(), startUptime = Clock::uptime()] {
    return start + static_cast<double>(Clock::uptime() - startUptime) / 1e9;
  };
}
