#pragma once

#include <functional>

/// How much a piece of work off the main queue matters.
enum class TaskPriority {
  userInitiated,  ///< Somebody waits for it.
  utility,        ///< Nobody does; it leaves processor and disk to others.
};

/// The threads below `Task::detached`. A thread may block for as long as it likes: others are
/// started beside it.
namespace WorkerPool {
void run(TaskPriority priority, std::move_only_function<void()> work);
}
