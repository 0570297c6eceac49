#pragma once

#include <cstddef>
#include <functional>

#include "foundation/FolderWalk.h"

/// Calls `work` once for each number from 0 to `count` - 1, on several threads side by side, and returns when
/// all calls have ended:
///
///     std::vector<Data> digests(files.size());
///     inParallel(files.size(), [&](size_t index) { digests[index] = digestOf(files[index]); });
///
/// The calls belong to the caller's task, so that `Task::isCancelled()` in them speaks of it; all of them are
/// made nevertheless. They must not throw. Calls that only wait can take more `threads` than there are
/// processors.
void inParallel(size_t count, const std::function<void(size_t)>& work,
                size_t threads = FolderWalk::mostThreads);
