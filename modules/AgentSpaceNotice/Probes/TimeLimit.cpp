#include "AgentSpaceNotice/Probes/TimeLimit.h"

#include <chrono>
#include <future>
#include <thread>

bool endsWithin(double seconds, std::function<void()> work) {
  std::packaged_task<void()> task(std::move(work));
  const std::future<void> end = task.get_future();
  std::thread(std::move(task)).detach();
  return end.wait_for(std::chrono::duration<double>(seconds)) == std::future_status::ready;
}
