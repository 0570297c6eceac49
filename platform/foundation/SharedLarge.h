#pragma once

#include <memory>
#include <utility>

#include "foundation/WorkerPool.h"

/// Makes a value of many thousands of things for threads to share. To take it apart needs as long as a copy
/// of it, so whoever lets go of it last leaves that to another thread:
///
///     moves = makeSharedLarge<Moves>(std::move(items));  // The main thread lets go of the old ones at once.
template <class T, class... Arguments>
std::shared_ptr<const T> makeSharedLarge(Arguments&&... arguments) {
  const auto takeApart = [](const T* value) {
    WorkerPool::run(TaskPriority::utility, [value] { delete value; });
  };
  return {new const T(std::forward<Arguments>(arguments)...), takeApart};
}
